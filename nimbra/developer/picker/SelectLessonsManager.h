#pragma once

#include <filesystem>
#include <string>

#include "engine/io/Json.h"
#include "nimbra/course/CourseCategory.h"
#include "nimbra/framework/XSingleton.h"

namespace nimbra {

enum class E_GAME_TYPE {
  None,
  RectPuzzle,
  CirclePuzzle,
  SentenceGame,
  TurnOverWordGame,
  VocabularyTrainGame,
};

// Fetches the course lists of the test course service, and remembers what was chosen from them.
// What lessons and games read of the choice is in `CourseCategory`.
class SelectLessonsManager : public XSingleton<SelectLessonsManager> {
 public:
  // Each makes its category the current one, and fetches its list.
  void OnBtnMusicClick() { List(E_COURSE_TYPE::Music); }
  void OnBtnVocabularyClick(bool showList);
  void OnBtnReadingClick(bool showList);
  void OnBtnTalkClick() { List(E_COURSE_TYPE::Talk); }
  void OnAssessmentClick() { List(E_COURSE_TYPE::Assessment); }

  void Choose(const Json& course);
  std::string CourseAddress() const;  // of the chosen course's configuration

  // For a developer's own screen; nothing here asks for them.
  void LoadTestAPI() {}
  static std::string GetRecordPath() { return "Record/"; }
  static std::string GetCapturePath() { return "Record/"; }
  std::string GetZipName() const { return type_ + "_" + LessonID + "_" + version_ + "_"; }

  // By the "order" of their "book_meta"; see `LessonsPanel::CompareJsonData`.
  static int CompareJsonData(const Json& a, const Json& b);

  bool LoadLocalJson = false;    // the list that was fetched last is read again instead
  bool ShowLessonPancel = true;  // a list that arrives is shown
  Json data;                     // the last list

  E_GAME_TYPE GameType = E_GAME_TYPE::None;
  std::string CourseID, LessonID, LessonName;
  Json LessonData;

 private:
  void List(E_COURSE_TYPE category);
  Routine FetchList();
  void ShowList(const std::string& text);
  std::filesystem::path ListFile() const;

  std::string type_, version_;  // of the current category's list
};

}  // namespace nimbra
