#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "nimbra/course/ExitCodes.h"
#include "nimbra/framework/XSingleton.h"
#include "nimbra/learner/LESSON_TYPE.h"
#include "nimbra/lesson/ModuleRegistry.h"
#include "nimbra/lesson/Turn.h"

namespace engine {
class Camera;
}

namespace nimbra {

class Classroom;
class LessonModule;
class SpeakingModule;
class LessonPanel;
class OfflinePanel;
class Teacher;
class UIFrontCamera;

// Runs one lesson: its modules one after the other, its pauses and its end. Beside that it is the
// modules' way to the teacher, the stars and the lesson's screen. It goes with the lesson's scene.
class LessonManager : public XSingleton<LessonManager> {
 public:
  using Text = const std::string&;

  LessonManager();
  ~LessonManager() override;
  void Describe(Fields& fields) override;

  // --- Preparing ---

  std::shared_ptr<const Lecture::Lesson> LessonData;
  std::string CourseName;
  std::vector<ModuleInfo> LessonModuleList;  // those that are played
  std::optional<bool> IsContinueLesson;      // the host's answer to the offer to continue
  float InitProgress = 0;

  // Offers to continue an unfinished lesson, lists the modules and loads the teacher.
  RoutineHandle EnterLesson(std::shared_ptr<const Lecture::Lesson> lesson);
  bool LoadFinished() const { return InitLessonModuleFinished && LoadTeachered; }
  float GetInitProgress() const { return InitProgress; }
  LESSON_TYPE LessonType() const;
  void BeginLesson();

  // --- The sequence ---

  bool IsLessonStart = false;
  Ref<LessonModule> CurrentModule;  // empty between two modules
  int CurrentModuleIndex = -1;
  int LessonState = 0;  // how many modules have been started

  LessonModule* Current() const;  // `CurrentModule`, or null

  // While a module is being replaced, these ask for nothing more. When the last one asks for the
  // next, the lesson ends.
  void NextModule();
  void SkipBrokenModule(SpeakingModule& module);
  bool CanForceNext() const;  // a child who has done the course before may jump
  bool CanForceLast() const;
  void ForceNextModule();
  void ForceNextModule_OnDebugBtnDown();  // anybody may
  void ForceLastModule();
  void CancelCurrentStep();  // ends the pause, the teacher's clip and the recording

  std::string CurrentModuleName() const;
  std::string GetModuleProgress() const;  // "3/12"
  int CurrnetLessonIndex(Text lessonName) const;
  bool IsNeutralModule() const { return CurrentHas(kNeutral); }
  bool IsNeutralAndNegativeModule() const { return CurrentHas(kNegative); }
  bool IsGameModule() const { return CurrentHas(kGame); }
  bool ModuleCanInterrupt() const;

  // The host's session for one module.
  bool StartDetectNoise = false;
  void SendIOSModuleStart();
  void SendIOSModuleEnd();

  // --- Pausing: everybody but `InterruptManager` pauses through that ---

  // Its time stands still. There is no other record of it.
  bool LessonPause() const { return Now().scale == 0; }

  void OnPauseBtnClick();
  void PauseLesson();
  void ResumeLesson();

  // --- Ending ---

  void FinishLesson(RetryType type);  // tells the host, once
  void RetryLesson(RetryType type);   // leaves
  void RetryLesson2(RetryType type);  // leaves as the closing module does

  // --- Stars and scores ---

  int CurrentStar = 0;
  int GotStarNumber = 0;  // of the modules that are over
  int AllNum = 1;         // one more than the number of awards

  // Awards `num` stars, in place of the `previous` ones of an earlier try at the same thing.
  void FlyStar(int num, int previous = 0);
  int StartProGress() const;
  void SetUserReadingScore(LESSON_TYPE lessonType, int index, float score);
  void SetUserReadingStar(LESSON_TYPE lessonType, int index, int star);
  void SetUserBestTurn(LESSON_TYPE lessonType, int index, int turn);
  void RecordStartNum(int /*ThisNum*/, bool /*First*/) {}
  void DisplayEndBt() {}

  // --- The teacher ---

  Ref<Teacher> LessonTeacher;

  Turn PlayTeacherBlend(Text jsonUrl, Text voiceUrl, bool loop = false);  // for the current module
  void FinishedAnimoji(bool force);
  void StopTeacherAnimoji();
  void StopAnimationAndAnimojiFinish();
  void TryPlayTeacherMic();
  // A word's sound. It is over, and the module's `PlaySoundFinish` follows, 0.5 s after its end.
  RoutineHandle PlaySound(int index);
  RoutineHandle PlaySound(const Lecture::Word& word);
  void SetIsReviewModule(bool review);  // she then has other idles
  bool IsReviewModule() const;
  void SetIsAdjustBlendshapes(bool adjust);
  bool IsAdjustBlendshapes() const;

  // --- The child ---

  Ref<Camera> StudentCamera;
  // The child is away: modules stop at their next boundary. No check sets it at present.
  bool IsToPause = false;
  float VoiceVolume = 0;
  // What the names of this lesson's recordings, and of the photos for a review, begin with.
  std::string CurrentPrefix;
  std::string ReviewPrefix;

  void CallUserBack();
  void UserBack();
  void FaceHasLostAction();
  void FaceHasFindAction();
  void CancelFaceLost() { IsToPause = false; }
  UIFrontCamera* GetFrontCamera() const;
  void AimStudentCamera();  // at the middle of the child's picture
  void RotateStudentCrame();
  void CaptureHappyFace();

  // --- The lesson's screen ---

  Ref<LessonPanel> lessonPanel;

  void ShowTeacherStudent();
  void HideTeacherStudent();
  void SetPageLocalPos(SceneObject* re, float wightPercent, float heightPercent, bool offsetRight,
                       bool Up4);
  void SetPageLocalPos(SceneObject* re, float wightPercent, float heightPercent);
  void SetRectScale(SceneObject* re, float wightPercent, float heightPercent, bool left);
  // The three texts for developers.
  void SetTestText(Text text);
  void ShowASRScore(Text text);
  void UpdateEmotion(Text text);

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

  Routine Init();
  Routine ShowContinuePanel();
  Routine InitLessonsModule();
  void InitUserData(LESSON_TYPE type, int count);
  void FindStartingPosition();
  Routine LoadTeacher();

  int ModuleCount() const { return static_cast<int>(LessonModuleList.size()); }
  bool CurrentHas(ModuleMark mark) const;
  void Jump(int direction);
  void Switch(int direction);
  LessonModule* LoadModule(const ModuleInfo& info);
  Routine Replace(Ref<LessonModule> next);
  Routine SeeOff(Ref<LessonModule> old, bool slides);
  Routine ArrangeViewFor(Ref<LessonModule> module);
  void Start(LessonModule& module);
  void EndWithoutClosingModule();

  void NetworkStatusChange(Text message);
  void StayPausedIfOffline();
  void DropTurns();
  void SetPauseDepth(bool isPause);
  void ShowMascot(bool show);
  bool Leave(RetryType type);
  Routine PlayWordSound(std::string url);

  std::unique_ptr<Classroom> room_;
  LESSON_TYPE lessonType_ = LESSON_TYPE::NONE;
  bool InitLessonModuleFinished = false;
  bool LoadTeachered = false;
  bool started = false;  // and its end is not yet reported
  bool switching_ = false;
  bool left_ = false;
  int recordCount = 0;
  std::vector<std::string> MicClip;  // what the teacher may do while the child speaks
  int micRate = 10;                  // … and how often, in percent
  Ref<OfflinePanel> offLinePanel;
};

}  // namespace nimbra
