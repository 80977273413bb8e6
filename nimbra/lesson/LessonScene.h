#pragma once

#include <memory>
#include <string>

#include "engine/io/Json.h"
#include "nimbra/course/NeedDownloadScene.h"
#include "nimbra/lesson/mascot/MonsterStateType.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

class CourseDownload;
class LittleMonsterManager;
class LittleMonsterState;
class Teacher;

// The course of a lesson: fetches its files behind the loading screen, then hands it to
// `LessonManager`.
class LessonScene : public NeedDownloadScene<LessonScene> {
 public:
  static constexpr char SAVE_KEY[] = "_USER_SELECTED";
  static constexpr char SAVE_IS_AUTO[] = "_USER_AUTO";

  LessonScene() : NeedDownloadScene("Lesson", CourseKind::Lesson) {}

  // From the course start. Unless both forms are given, the lesson is fetched again.
  std::string LessonUrl;
  std::shared_ptr<Lecture::Lesson> Lesson;
  Json LessonData;

  void HoldForNotice(bool held) override;

  // --- Whether recordings start by themselves, or by a button ---

  bool IsAuto() const { return isAuto_; }
  void SetIsAuto(bool isAuto);
  void SaveSetting() const;
  // Before a recording: calls back once the way to record has been chosen, as a rule at once.
  void ShowRecord(Callback<> callBack);

  // --- The teacher and the mascot ---

  Ref<LittleMonsterManager> LittleMonster;
  Event<> OnPostLessonAnimationEnd;  // the teacher has begun her goodbye

  void PostLessonAnimationEnd() { OnPostLessonAnimationEnd(); }
  // Outside a lesson these do nothing.
  static LittleMonsterManager* Mascot();
  static LittleMonsterState* SetMonsterState(MonsterStateType state);
  static void SetMonsterInterruptState(MonsterStateType state, bool ui);

 private:
  void PreLoad() override;
  void OnPause(bool isPause) override;
  Routine Download() override;

  Routine DownloadLessonJson();
  Routine QueueFiles(CourseDownload& download);
  Routine InitScene();
  Routine AskHowToRecord(Callback<> then);
  bool Try(const char* failure, const std::function<void()>& work);

  bool isAuto_ = true;
  bool heldForNotice_ = false;
};

}  // namespace nimbra
