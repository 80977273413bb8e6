// What the running lesson does for its modules and panels.
#include "engine/draw/Camera.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/LessonManager.h"
#include "nimbra/lesson/LessonModule.h"
#include "nimbra/lesson/LessonScene.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/dialogs/StarMovePanel.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/interrupt/InterruptManager.h"
#include "nimbra/lesson/mascot/LittleMonsterManager.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/avatar/ZuvoAvatar.h"
#include "nimbra/teacher/camera/UIFrontCamera.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"

namespace nimbra {
namespace {

constexpr int kFullMarks = 3;
constexpr float kStarFlightSeconds = 1.5f;
constexpr float kAfterWordSound = 0.5f;
constexpr float kOffScreen = 10000;

void MoveSideways(SceneObject* object, float x) {
  const Vec3 place = object->LocalPosition();
  object->SetLocalPosition({x, place.y, place.z});
}

}  // namespace

// --- Stars and scores ---

void LessonManager::FlyStar(int num, int previous) {
  // Counted first: no trouble with showing them may lose them.
  UserDataManager::S().SendStarOfPage(num);
  CurrentStar += num - previous;
  if (CurrentModule) CurrentModule->GotStar += num - previous;
  ++AllNum;

  if (LittleMonsterManager* mascot = LessonScene::Mascot())
    num == kFullMarks ? mascot->AddStarGet() : mascot->ResetStarGet(0);
  if (num <= 0) return;
  if (auto* flight = UIManager::S().OpenNoticeUI<StarMovePanel>()) flight->GetStar(num);
  Print("{0} Play Star", num);
  if (lessonPanel) lessonPanel->PlayStarAnimation(kStarFlightSeconds);
}

int LessonManager::StartProGress() const {
  return static_cast<int>(std::ceil(2.0 * CurrentStar / AllNum));
}

void LessonManager::SetUserReadingScore(LESSON_TYPE lessonType, int index, float score) {
  Print("----SetUserReadingScore index:{0}   score:{1}", index, score);
  SaveLessonManager::S().SetUserReadingScore(lessonType, index, score);
}

void LessonManager::SetUserReadingStar(LESSON_TYPE lessonType, int index, int star) {
  SaveLessonManager::S().SetUserReadingStar(lessonType, index, star);
}

void LessonManager::SetUserBestTurn(LESSON_TYPE lessonType, int index, int turn) {
  SaveLessonManager::S().SetUserBestTurn(lessonType, index, turn);
}

// --- The teacher ---

Turn LessonManager::PlayTeacherBlend(Text jsonUrl, Text voiceUrl, bool loop) {
  if (CurrentModule) return CurrentModule->PlayClip(jsonUrl, voiceUrl, loop);
  BlendshapeDriver& face = *LessonTeacher->TeacherBlendShapes;
  const float seconds = face.PlayBlendByUrl(jsonUrl, voiceUrl, {}, loop);
  return {face.Turn(), seconds};
}

void LessonManager::FinishedAnimoji(bool force) {
  if (CurrentModule) CurrentModule->Follow(Completion(), 0, force);
}

void LessonManager::StopTeacherAnimoji() {
  if (LessonTeacher) LessonTeacher->TeacherBlendShapes->StopAnimation();
}

void LessonManager::StopAnimationAndAnimojiFinish() {
  StopTeacherAnimoji();
  FinishedAnimoji(false);
}

void LessonManager::TryPlayTeacherMic() {
  if (MicClip.empty() || micRate < RandomInt(0, 100)) return;
  DelayReal(1, [this] { LessonTeacher->PlayAnimation(RandomItem(MicClip)); });
}

RoutineHandle LessonManager::PlaySound(int index) {
  return StartRoutine(PlayWordSound(LessonContent().GetLessonSoundAudioUrl(index)));
}

RoutineHandle LessonManager::PlaySound(const Lecture::Word& word) {
  return StartRoutine(PlayWordSound(word.sound()));
}

Routine LessonManager::PlayWordSound(std::string url) {
  Print("PlaySound url: {0}", url);
  const Ref<LessonModule> asker = CurrentModule;
  if (!url.empty()) {
    const AudioManager::Clip clip = DownloadManager::S().GetDownloadedAudio(url);
    if (clip) AudioManager::S().PlaySoundEffect(clip);
    co_await Seconds(clip ? clip->Length() : kAfterWordSound);
  }
  co_await RealSeconds(kAfterWordSound);
  if (asker) asker->Attempt([&] { asker->PlaySoundFinish(); });
}

void LessonManager::SetIsReviewModule(bool review) {
  if (LessonTeacher) LessonTeacher->Avatar->IsReviewModule = review;
}

bool LessonManager::IsReviewModule() const {
  return LessonTeacher && LessonTeacher->Avatar->IsReviewModule;
}

void LessonManager::SetIsAdjustBlendshapes(bool adjust) {
  if (LessonTeacher) LessonTeacher->TeacherBlendShapes->IsAdjustBlendshapes = adjust;
}

bool LessonManager::IsAdjustBlendshapes() const {
  return LessonTeacher && LessonTeacher->TeacherBlendShapes->IsAdjustBlendshapes;
}

// --- The child ---

void LessonManager::CallUserBack() { InterruptManager::S().CallUserBack(); }

void LessonManager::UserBack() {
  if (CurrentModule) CurrentModule->OnUserBack();
}

void LessonManager::FaceHasLostAction() {
  if (CurrentModule) CurrentModule->LostUserFace();
}

void LessonManager::FaceHasFindAction() {
  if (CurrentModule) CurrentModule->FindUserFace();
  IsToPause = false;
}

UIFrontCamera* LessonManager::GetFrontCamera() const {
  return LessonTeacher ? LessonTeacher->frontCamera.Get() : nullptr;
}

void LessonManager::RotateStudentCrame() {
  if (UIFrontCamera* view = GetFrontCamera())
    view->object->SetLocalEuler(view->object->LocalEuler() + Vec3(0, 0, 90));
}

void LessonManager::CaptureHappyFace() {
  if (UIFrontCamera* view = GetFrontCamera()) view->CaptureHappy();
}

// --- The lesson's screen ---

void LessonManager::ShowTeacherStudent() {
  if (!LessonTeacher || !StudentCamera) return;
  LessonTeacher->ShowEffect(0.5f);
  AimStudentCamera();
}

void LessonManager::AimStudentCamera() {
  const UIFrontCamera* view = GetFrontCamera();
  if (StudentCamera)
    MoveSideways(StudentCamera->object, view ? view->object->LocalPosition().x : 0);
}

void LessonManager::HideTeacherStudent() {
  if (!LessonTeacher || !StudentCamera) return;
  LessonTeacher->HideEffect(0.5f);
  MoveSideways(StudentCamera->object, kOffScreen);
}

void LessonManager::SetPageLocalPos(SceneObject* re, float wightPercent, float heightPercent,
                                    bool offsetRight, bool Up4) {
  if (lessonPanel) lessonPanel->SetPageLocalPos(re, wightPercent, heightPercent, offsetRight, Up4);
}

void LessonManager::SetPageLocalPos(SceneObject* re, float wightPercent, float heightPercent) {
  SetRectScale(re, wightPercent, heightPercent, true);
}

void LessonManager::SetRectScale(SceneObject* re, float wightPercent, float heightPercent,
                                 bool left) {
  if (lessonPanel) lessonPanel->SetRectScale(re, wightPercent, heightPercent, left);
}

void LessonManager::SetTestText(Text text) {
  if (lessonPanel) lessonPanel->InterruptText->SetText(text);
}

void LessonManager::ShowASRScore(Text text) {
  if (!lessonPanel) return;
  const Const& rules = Const::S();
  lessonPanel->ResponseText->SetText(
      Format("{0} bar : {1} use word correction: {2} use phoneme correction: {3}", text,
             rules.RIGHT_SCORE, rules.USING_WORD_CORRECTION, rules.USING_PHONEME_CORRECTION));
}

void LessonManager::UpdateEmotion(Text text) {
  if (lessonPanel) lessonPanel->EmotionText->SetText("Engagement: " + text);
}

}  // namespace nimbra
