#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/core/Stage.h"
#include "nimbra/learner/UserCourseData.h"

namespace nimbra {

// Where the child is in a lesson, kept in the preferences under the learner's id, so that a lesson
// that was left can go on from there.
class SaveLessonManager {
 public:
  static SaveLessonManager& S() { return engine::Service<SaveLessonManager>(); }

  // Loads the learner's progress; true when it lies in the middle of that lesson.
  bool IsNotFinishLastLesson(const std::string& lessonID);
  void StartLesson(const std::string& id);
  // Saves. `position` is the module's place in the lesson's document, `index` that among the
  // modules that are played; the other two are the sequencer's `GotStarNumber` and `AllNum` as they
  // stand.
  void StartModule(const std::string& name, int index, int position, int gotStarNumber, int allNum);
  void FinishLesson();  // saves

  void Load(const std::string& UserID);
  void Save(const std::string& UserID) const;
  static std::string GetKey(const std::string& UserID, LESSON_TYPE lessonType,
                            const std::string& dataType, int index);
  static std::string GetPrefsName(const std::string& UserID, LESSON_TYPE lessonType,
                                  const std::string& typeName);
  static bool HaveReviewCapture() { return true; }

  std::string CurrentLessonID;
  bool IsFinishLesson = false;
  std::string CurrentModuleName;
  int CurrentGetStars = 0;  // when the module started; never stored
  int AllFlyNum = 0;        // star awards until then
  int SavedModuleIndex = 0;
  std::optional<int> SavedModulePosition;  // older versions did not store it

  // --- How each page or word went: saved with the progress, gone with the lesson ---

  void LoadReadings();  // for a lesson that goes on, after the three `Init`s
  void InitUserReadingScore(LESSON_TYPE type, int count) { UserReadingScore.Init(type, count, 1); }
  void InitUserReadingStar(LESSON_TYPE type, int count) { UserReadingStar.Init(type, count, 1); }
  void InitUserBestTurn(LESSON_TYPE type, int count) { UserBestTurn.Init(type, count, 1); }
  void SetUserReadingScore(LESSON_TYPE type, int index, float score) {
    UserReadingScore.Save(type, index, score);
  }
  void SetUserReadingStar(LESSON_TYPE type, int index, int star) {
    UserReadingStar.Save(type, index, star);
  }
  void SetUserBestTurn(LESSON_TYPE type, int index, int turn) {
    UserBestTurn.Save(type, index, turn);
  }

  UserCourseData<float> UserReadingScore;
  UserCourseData<int> UserReadingStar;
  UserCourseData<int> UserBestTurn;  // which attempt was the best

  // --- What the child has recorded, also in earlier lessons, whose words had the same folders ---

  void RememberTake(const std::string& folder, const std::string& text);  // none: it is gone

  std::map<std::string, std::string> Recordings;  // what was read last, by its folder

 private:
  void ForgetLesson();
};

}  // namespace nimbra
