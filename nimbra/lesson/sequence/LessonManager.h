#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "nimbra/course/ExitCodes.h"
#include "nimbra/framework/XSingleton.h"
#include "nimbra/learner/LESSON_TYPE.h"
#include "nimbra/lesson/content/ModuleRegistry.h"
#include "nimbra/lesson/room/RunningLesson.h"

namespace nimbra {

class Classroom;
class LessonModule;
class LessonPanel;

// Runs one lesson: its modules one after the other, its pauses and its end. It goes with the
// lesson's scene.
class LessonManager : public XSingleton<LessonManager>, public RunningLesson {
 public:
  LessonManager();
  ~LessonManager() override;

  // --- Preparing ---

  std::shared_ptr<const Lecture::Lesson> LessonData;
  std::string CourseName;
  std::vector<ModuleInfo> LessonModuleList;  // those that are played
  std::optional<bool> IsContinueLesson;      // the host's answer to the offer to continue
  float InitProgress = 0;

  // Offers to continue an unfinished lesson, lists the modules and loads the teacher.
  RoutineHandle EnterLesson(std::shared_ptr<const Lecture::Lesson> lesson);
  bool LoadFinished() const { return InitLessonModuleFinished && LoadTeachered; }
  float GetInitProgress() const override { return InitProgress; }
  void BeginLesson();

  // --- The sequence ---

  bool IsLessonStart = false;
  int CurrentModuleIndex = -1;
  int LessonState = 0;  // how many modules have been started

  // While a module is being replaced, these ask for nothing more. When the last one asks for the
  // next, the lesson ends.
  void NextModule() override;
  void SkipBrokenModule(const Component& module) override;
  bool CanForceNext() const;  // a child who has done the course before may jump
  bool CanForceLast() const;
  void ForceNextModule() override;
  void ForceNextModule_OnDebugBtnDown();  // anybody may
  void ForceLastModule() override;
  void CancelCurrentStep() override;

  std::string GetModuleProgress() const;  // "3/12"

  // --- Pausing ---

  void OnPauseBtnClick() override;
  void PauseLesson(bool openUI) override;
  void ResumeLesson() override;
  void CallUserBack() override;
  void ShowRecord(Callback<> callBack) override;

  // --- Ending ---

  void FinishLesson(RetryType type) override;
  void RetryLesson(RetryType type) override;
  void RetryLesson2(RetryType type) override;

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
  void Jump(int direction);
  void Switch(int direction);
  LessonModule* LoadModule(const ModuleInfo& info);
  Routine Replace(Ref<LessonModule> next);
  Routine SeeOff(Ref<LessonModule> old, bool slides);
  Routine ArrangeViewFor(Ref<LessonModule> module);
  void Start(LessonModule& module);
  Routine WatchOver(Ref<LessonModule> module);
  void LeaveWithoutFiles();
  void EndWithoutClosingModule();

  void ShowMascot(bool show);
  void ShowStars(int num);
  bool Leave(RetryType type);
  Routine AskHowToRecord(Callback<> then);

  std::unique_ptr<Classroom> classroom_;
  Ref<LessonPanel> lessonPanel;
  bool InitLessonModuleFinished = false;
  bool LoadTeachered = false;
  bool started = false;  // and its end is not yet reported
  bool switching_ = false;
  bool left_ = false;
  bool goesOn_ = false;  // where the child left it
  int recordCount = 0;
  RoutineHandle watch_;
};

}  // namespace nimbra
