#pragma once

#include <string>
#include <vector>

#include "nimbra/framework/XSingleton.h"
#include "nimbra/learner/LESSON_TYPE.h"
#include "nimbra/schema/Messages.h"

namespace engine {
class Camera;
}

namespace nimbra {

class Teacher;
class UIFrontCamera;

// The room in which a lesson is given, with the teacher and the child. It goes with the lesson's
// scene.
class LessonRoom : public XSingleton<LessonRoom> {
 public:
  static constexpr char SAVE_KEY[] = "_USER_SELECTED";
  static constexpr char SAVE_IS_AUTO[] = "_USER_AUTO";

  LessonRoom() { NotDestroy = false; }
  void Describe(Fields& fields) override;

  LESSON_TYPE LessonType() const;
  static bool LessonPause() { return Now().scale == 0; }  // there is no other record of it

  // --- The teacher ---

  Ref<Teacher> LessonTeacher;
  Event<> OnPostLessonAnimationEnd;  // she has begun her goodbye

  Routine LoadTeacher(const Lecture::LectureConfig& config);
  void StopTeacherAnimoji();
  void TryPlayTeacherMic();
  void SetIsReviewModule(bool review);  // she then has other idles
  bool IsReviewModule() const;
  void SetIsAdjustBlendshapes(bool adjust);
  bool IsAdjustBlendshapes() const;

  // --- The child ---

  Ref<Camera> StudentCamera;
  // It is away: modules stop at their next boundary. No check sets this at present.
  bool IsToPause = false;
  float VoiceVolume = 0;

  void CancelFaceLost() { IsToPause = false; }
  UIFrontCamera* GetFrontCamera() const;
  void AimStudentCamera();  // at the middle of the child's picture
  void RotateStudentCrame();
  void CaptureHappyFace();
  void ShowTeacherStudent();
  void HideTeacherStudent();

  // --- Recordings ---

  // What the names of this lesson's recordings, and of the photos for a review, begin with.
  std::string CurrentPrefix;
  std::string ReviewPrefix;

  bool IsAuto() const { return isAuto_; }  // they start by themselves, not by a button
  void SetIsAuto(bool isAuto);
  void SaveSetting() const;

  // The host's session for one module.
  void SendIOSModuleStart();
  void SendIOSModuleEnd();

 private:
  std::vector<std::string> MicClip;  // what the teacher may do while the child speaks
  int micRate = 10;                  // … and how often, in percent
  bool isAuto_ = true;
  bool StartDetectNoise = false;
};

}  // namespace nimbra
