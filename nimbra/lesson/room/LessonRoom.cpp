/*
 * Keeps what surrounds the modules of a lesson: the teacher, the child's camera, the choice of
 * automatic recording and the host's session. LoadTeacher has to get through before the teacher
 * can be used; until then LessonTeacher is null, the setters drop their value and the getters
 * answer false or null. The child's picture is shown and hidden by moving its camera sideways, and
 * one flag keeps the session's start and end in pairs.
 */
#include "nimbra/lesson/room/LessonRoom.h"

#include "engine/core/Fields.h"
#include "engine/draw/Camera.h"
#include "engine/io/Preferences.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonTypeOf.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/avatar/ClipData.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/avatar/TeacherLoader.h"
#include "nimbra/teacher/avatar/ZuvoAvatar.h"
#include "nimbra/teacher/camera/UIFrontCamera.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"

namespace nimbra {
namespace {

constexpr float kOffScreen = 10000;

void MoveSideways(SceneObject* object, float x) {
  const Vec3 place = object->LocalPosition();
  object->SetLocalPosition({x, place.y, place.z});
}

}  // namespace

void LessonRoom::Describe(Fields& fields) { fields("StudentCamera", Optional(StudentCamera)); }

LESSON_TYPE LessonRoom::LessonType() const {
  const LESSON_TYPE type = LessonTypeOf(CourseCategory::S().CourseType);
  // NONE is logged and still returned, so a caller has to be ready for it.
  if (type == LESSON_TYPE::NONE) PrintError("LessonManager.LessonType:{0} Error", type);
  return type;
}

// --- The teacher ---

Routine LessonRoom::LoadTeacher(const Lecture::LectureConfig& config) {
  const Ref<TeacherLoader> loader = SceneObject::Make("teacher")->Add<TeacherLoader>();
  co_await loader->Load(config.teacher_avatar(), config.animojis(), true);

  MicClip.clear();
  // Without Mic the rate is 0 and the list stays empty, and the empty list alone keeps
  // TryPlayTeacherMic from doing anything.
  micRate = loader->Mic ? loader->Mic->ratio() : 0;
  if (loader->Mic) {
    for (const Lecture::Clip& clip : loader->Mic->idles())
      MicClip.push_back(LectureDataParser::ToClipData(clip).Name());
  }

  LessonTeacher = loader->CurrentTeacher;
  // Passed on through the room's own event, so that listeners can sign up before there is a
  // teacher.
  LessonTeacher->Avatar->OnLessonAnimationEnd.Add(this, [this] { OnPostLessonAnimationEnd(); });
}

void LessonRoom::StopTeacherAnimoji() {
  if (LessonTeacher) LessonTeacher->TeacherBlendShapes->StopAnimation();
}

void LessonRoom::TryPlayTeacherMic() {
  // With a micRate of 30, a draw of 45 ends here, while 30 or 12 goes on to a clip.
  if (MicClip.empty() || micRate < RandomInt(0, 100)) return;
  DelayReal(1, [this] { LessonTeacher->PlayAnimation(RandomItem(MicClip)); });
}

void LessonRoom::SetIsReviewModule(bool review) {
  if (LessonTeacher) LessonTeacher->Avatar->IsReviewModule = review;
}

bool LessonRoom::IsReviewModule() const {
  return LessonTeacher && LessonTeacher->Avatar->IsReviewModule;
}

void LessonRoom::SetIsAdjustBlendshapes(bool adjust) {
  if (LessonTeacher) LessonTeacher->TeacherBlendShapes->IsAdjustBlendshapes = adjust;
}

bool LessonRoom::IsAdjustBlendshapes() const {
  return LessonTeacher && LessonTeacher->TeacherBlendShapes->IsAdjustBlendshapes;
}

// --- The child ---

UIFrontCamera* LessonRoom::GetFrontCamera() const {
  return LessonTeacher ? LessonTeacher->frontCamera.Get() : nullptr;
}

// Takes over x alone, or 0 without a front camera. As x is set and not added to, this also brings
// the camera back from kOffScreen.
void LessonRoom::AimStudentCamera() {
  const UIFrontCamera* view = GetFrontCamera();
  if (StudentCamera)
    MoveSideways(StudentCamera->object, view ? view->object->LocalPosition().x : 0);
}

void LessonRoom::RotateStudentCrame() {
  if (UIFrontCamera* view = GetFrontCamera())
    view->object->SetLocalEuler(view->object->LocalEuler() + Vec3(0, 0, 90));
}

void LessonRoom::CaptureHappyFace() {
  if (UIFrontCamera* view = GetFrontCamera()) view->CaptureHappy();
}

void LessonRoom::ShowTeacherStudent() {
  if (!LessonTeacher || !StudentCamera) return;
  LessonTeacher->ShowEffect(0.5f);
  AimStudentCamera();
}

void LessonRoom::HideTeacherStudent() {
  // The same test as in ShowTeacherStudent: if either is missing, neither is touched.
  if (!LessonTeacher || !StudentCamera) return;
  LessonTeacher->HideEffect(0.5f);
  MoveSideways(StudentCamera->object, kOffScreen);
}

// --- Recordings ---

void LessonRoom::SetIsAuto(bool isAuto) {
  isAuto_ = isAuto;
  Print("IsAuto:{0}", isAuto);
}

// SetIsAuto changes the value in memory; it reaches the preferences here.
void LessonRoom::SaveSetting() const { Prefs().SetInt(SAVE_IS_AUTO, isAuto_); }

void LessonRoom::SendIOSModuleStart() {
  // The flag makes a second start, or an end without a start, a call without effect.
  // LessonManager::Jump relies on this when it ends a session that may not have begun.
  if (!std::exchange(StartDetectNoise, true)) Platform().SessionStart();
}

void LessonRoom::SendIOSModuleEnd() {
  if (std::exchange(StartDetectNoise, false)) Platform().SessionEnd();
}

}  // namespace nimbra
