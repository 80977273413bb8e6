/*
 * Gives the teacher's side its view of the running lesson and carries its reports back. Each call
 * is handed to the room, the interrupt checks, the current module or the lesson's panel, looked up
 * anew every time, so nothing here has to be updated when the module changes. LessonManager makes
 * the classroom in its constructor and opens it in OnCreate; PlayTeacherBlend becomes the
 * teacher's callback once she is loaded.
 */
#include "nimbra/lesson/sequence/LessonClassroom.h"

#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/interrupt/InterruptManager.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"

namespace nimbra {
namespace {

class LessonClassroom final : public Classroom {
 public:
  bool IsLessonScene() const override { return true; }
  // An interruption is nothing but a time scale of 0, whoever has set it.
  bool IsInterrupted() const override { return LessonRoom::LessonPause(); }
  Teacher* GetTeacher() const override { return LessonRoom::S().LessonTeacher; }
  std::string CapturePrefix() const override { return LessonRoom::S().CurrentPrefix; }
  Module RunningModule() const override {
    const LessonModule* module = LessonModule::Current();
    if (!module) return {};
    // Matched by position: the two feedback marks, the mute flag and the rest must keep the order
    // that Module expects.
    return {module->ModuleName,   module->HasMark(kNeutral), module->HasMark(kNegative),
            module->FeedbackMute, module->FeedbackPhoneme,   module->HasMark(kFilmRunsOn)};
  }

  void StopAnimationAndAnimojiFinish() override {
    LessonRoom::S().StopTeacherAnimoji();
    // Between two modules there is nobody to tell, and stopping the face is all that happens.
    if (LessonModule* module = LessonModule::Current()) module->FinishedAnimoji(false);
  }
  void TryPlayTeacherMic() override { LessonRoom::S().TryPlayTeacherMic(); }
  void CheckNoiseEnter() override { InterruptManager::S().CheckNoiseEnter(); }

  void DecideThreeNoSpeak(float score) override { InterruptManager::S().DecideThreeNoSpeak(score); }
  void FaceLose() override { InterruptManager::S().FaceLose(); }
  void FaceFound() override { InterruptManager::S().FaceFound(); }
  void CaptureHappyFace() override { LessonRoom::S().CaptureHappyFace(); }

  void SetStudentSpeaker() override { OnScreen(&LessonPanel::SetStudentSpeaker); }
  void SetMicInactive() override { OnScreen(&LessonPanel::SetMicInactive); }
  void SetEvalProgressStart(float seconds) override {
    OnScreen(&LessonPanel::SetEvalProgressStart, seconds);
  }
  void SetEvalProgressEnd() override { OnScreen(&LessonPanel::SetEvalProgressEnd); }
  void SetVoiceVolume(float level) override { LessonRoom::S().VoiceVolume = level; }
  void ShowASRScore(const std::string& text) override {
    // The type is spelled out because deduction would find a reference in the method's signature
    // and a plain string in the argument, and fail.
    OnScreen<const std::string&>(&LessonPanel::ShowASRScore, text);
  }
  void UpdateEmotion(const std::string& text) override {
    OnScreen<const std::string&>(&LessonPanel::UpdateEmotion, text);
  }

 private:
  template <class... Args>
  void OnScreen(void (LessonPanel::*operation)(Args...), Args... args) {
    // Without a panel the call is dropped, so the teacher's side need not know whether one is
    // open.
    if (LessonPanel* panel = LessonPanel::OfLesson()) (panel->*operation)(args...);
  }
};

}  // namespace

std::unique_ptr<Classroom> MakeLessonClassroom() { return std::make_unique<LessonClassroom>(); }

void PlayTeacherBlend(const std::string& jsonUrl, const std::string& voiceUrl) {
  if (LessonModule* module = LessonModule::Current()) {
    module->PlayTeacherBlend(jsonUrl, voiceUrl);
  } else {
    // No module runs, so she speaks directly, outside any turn.
    LessonRoom::S().LessonTeacher->TeacherBlendShapes->PlayBlendByUrl(jsonUrl, voiceUrl);
  }
}

}  // namespace nimbra
