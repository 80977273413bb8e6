/*
 * Lets code that knows only the Classroom interface work on a running lesson. The adapter keeps
 * nothing but a reference: the state of the lesson is read from LessonManager at each question,
 * while pauses, noise and lost faces are a matter for InterruptManager. Calls meant for the panel
 * go through OnScreen, which drops them as long as there is no LessonPanel.
 */
#include "nimbra/lesson/LessonRoom.h"

#include "nimbra/lesson/LessonManager.h"
#include "nimbra/lesson/LessonModule.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/interrupt/InterruptManager.h"

namespace nimbra {
namespace {

class LessonRoom final : public Classroom {
 public:
  explicit LessonRoom(LessonManager& lesson) : lesson_(lesson) {}

  bool IsLessonScene() const override { return true; }
  bool IsInterrupted() const override { return InterruptManager::S().PauseEnter(); }
  Teacher* GetTeacher() const override { return lesson_.LessonTeacher; }
  std::string CapturePrefix() const override { return lesson_.CurrentPrefix; }
  Module RunningModule() const override {
    const LessonModule* module = lesson_.CurrentModule;
    // While no module is set the answer is an empty Module, so callers must allow for that.
    if (!module) return {};
    return {module->ModuleName, lesson_.IsNeutralModule(), lesson_.IsNeutralAndNegativeModule(),
            module->FeedbackMute, module->FeedbackPhoneme};
  }

  void StopAnimationAndAnimojiFinish() override { lesson_.StopAnimationAndAnimojiFinish(); }
  void TryPlayTeacherMic() override { lesson_.TryPlayTeacherMic(); }
  void CheckNoiseEnter() override { InterruptManager::S().CheckNoiseEnter(); }

  void DecideThreeNoSpeak(float score) override { InterruptManager::S().DecideThreeNoSpeak(score); }
  void FaceLose() override { InterruptManager::S().FaceLose(); }
  void FaceFound() override { InterruptManager::S().FaceFound(); }
  void CaptureHappyFace() override { lesson_.CaptureHappyFace(); }

  void SetStudentSpeaker() override { OnScreen(&LessonPanel::SetStudentSpeaker); }
  void SetMicInactive() override { OnScreen(&LessonPanel::SetMicInactive); }
  void SetEvalProgressStart(float seconds) override {
    OnScreen(&LessonPanel::SetEvalProgressStart, seconds);
  }
  void SetEvalProgressEnd() override { OnScreen(&LessonPanel::SetEvalProgressEnd); }
  // Stored in the lesson and not sent through OnScreen, so a level that comes while there is no
  // panel is kept.
  void SetVoiceVolume(float level) override { lesson_.VoiceVolume = level; }
  void ShowASRScore(const std::string& text) override { lesson_.ShowASRScore(text); }
  void UpdateEmotion(const std::string& text) override { lesson_.UpdateEmotion(text); }

 private:
  // Args is deduced from the method and from the arguments alike, so both must agree exactly: an
  // int for a float parameter would not compile.
  template <class... Args>
  void OnScreen(void (LessonPanel::*operation)(Args...), Args... args) {
    if (LessonPanel* panel = lesson_.lessonPanel) (panel->*operation)(args...);
  }

  // Not owned: the lesson must outlive the room.
  LessonManager& lesson_;
};

}  // namespace

std::unique_ptr<Classroom> MakeLessonRoom(LessonManager& lesson) {
  return std::make_unique<LessonRoom>(lesson);
}

}  // namespace nimbra
