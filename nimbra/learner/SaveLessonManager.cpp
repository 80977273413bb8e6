#include "nimbra/learner/SaveLessonManager.h"

#include <algorithm>
#include <array>

#include "engine/io/Preferences.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/learner/UserDataManager.h"

namespace nimbra {
namespace {

constexpr char kPositionKey[] = "ModulePosition";
constexpr char kRecordingsKey[] = "Recordings";
constexpr std::array kCountedTypes{LESSON_TYPE::Vocabulary, LESSON_TYPE::Reading};

template <class T>
void SaveSeries(const std::string& user, const std::string& name, const UserCourseData<T>& series) {
  for (const LESSON_TYPE type : kCountedTypes) {
    Prefs().SetInt(SaveLessonManager::GetPrefsName(user, type, name + "Count"),
                   series.GetTypeCount(type));
  }
  series.Foreah([&](LESSON_TYPE type, int index, T value) {
    Prefs().SetFloat(SaveLessonManager::GetKey(user, type, name, index), static_cast<float>(value));
  });
}

template <class T>
void LoadSeries(const std::string& user, const std::string& name, UserCourseData<T>& series) {
  for (const LESSON_TYPE type : kCountedTypes) {
    const int saved = Prefs().GetInt(SaveLessonManager::GetPrefsName(user, type, name + "Count"));
    // The lesson may have lost pages since.
    const int count = std::min(saved, series.GetTypeCount(type));
    for (int index = 0; index < count; ++index) {
      const std::string key = SaveLessonManager::GetKey(user, type, name, index);
      if (Prefs().HasKey(key)) series.Save(type, index, static_cast<T>(Prefs().GetFloat(key)));
    }
  }
}

}  // namespace

bool SaveLessonManager::IsNotFinishLastLesson(const std::string& lessonID) {
  Load(UserDataManager::S().UserID());
  return lessonID == CurrentLessonID && !IsFinishLesson;
}

void SaveLessonManager::StartLesson(const std::string& id) {
  CurrentLessonID = id;
  IsFinishLesson = false;
  CurrentGetStars = 0;
  AllFlyNum = 1;
}

void SaveLessonManager::StartModule(const std::string& name, int index, int position,
                                    int gotStarNumber, int allNum) {
  PrintProgress(Severity::Error, "--StartModule:{0},{1}", name, index);
  CurrentModuleName = name;
  CurrentGetStars = gotStarNumber;
  AllFlyNum = allNum;
  SavedModuleIndex = index;
  SavedModulePosition = position;
  Save(UserDataManager::S().UserID());
}

void SaveLessonManager::FinishLesson() {
  ForgetLesson();
  Save(UserDataManager::S().UserID());
}

void SaveLessonManager::ForgetLesson() {
  CurrentLessonID.clear();
  CurrentModuleName.clear();
  IsFinishLesson = true;
  CurrentGetStars = 0;
  AllFlyNum = 1;
  UserReadingScore = {};
  UserReadingStar = {};
  UserBestTurn = {};
}

void SaveLessonManager::Load(const std::string& UserID) {
  ForgetLesson();
  CurrentLessonID = Prefs().GetString(UserID + "LessonID");
  IsFinishLesson = Prefs().GetInt(UserID + "IsFinish", 1) == 1;
  CurrentModuleName = Prefs().GetString(UserID + "ModuleName");
  if (Prefs().HasKey(UserID + "ModuleIndex")) {
    SavedModuleIndex = Prefs().GetInt(UserID + "ModuleIndex");
    PrintProgress(Severity::Error, "--get SavedModuleIndex:{0}", SavedModuleIndex);
  }
  SavedModulePosition.reset();
  if (Prefs().HasKey(UserID + kPositionKey))
    SavedModulePosition = Prefs().GetInt(UserID + kPositionKey);
  AllFlyNum = Prefs().GetInt(UserID + "AllFlyNum", AllFlyNum);
  Recordings.clear();
  for (const std::string& line : Split(Prefs().GetString(UserID + kRecordingsKey), '\n')) {
    const size_t end = line.find('\t');
    if (end != line.npos) Recordings[line.substr(0, end)] = line.substr(end + 1);
  }

  if (IsFinishLesson) return Print("Last lesson finished!");
  Print("Load Lesson!   CurrentModuleName = {0}   CurrentGetStars = {1}", CurrentModuleName,
        CurrentGetStars);
}

void SaveLessonManager::Save(const std::string& UserID) const {
  Prefs().SetString(UserID + "LessonID", CurrentLessonID);
  Prefs().SetInt(UserID + "IsFinish", IsFinishLesson ? 1 : 0);
  Prefs().SetString(UserID + "ModuleName", CurrentModuleName);
  Prefs().SetInt(UserID + "ModuleIndex", SavedModuleIndex);
  if (SavedModulePosition) Prefs().SetInt(UserID + kPositionKey, *SavedModulePosition);
  Prefs().SetInt(UserID + "AllFlyNum", AllFlyNum);
  SaveSeries(UserID, "UserReadingScore", UserReadingScore);
  SaveSeries(UserID, "UserReadingStar", UserReadingStar);
  SaveSeries(UserID, "UserBestTurn", UserBestTurn);
  if (!IsFinishLesson) {
    Print("Save Lesson!   CurrentModuleName = {0}   CurrentGetStars = {1}", CurrentModuleName,
          CurrentGetStars);
  }
  Prefs().Save();
}

void SaveLessonManager::LoadReadings() {
  const std::string user = UserDataManager::S().UserID();
  LoadSeries(user, "UserReadingScore", UserReadingScore);
  LoadSeries(user, "UserReadingStar", UserReadingStar);
  LoadSeries(user, "UserBestTurn", UserBestTurn);
}

void SaveLessonManager::RememberTake(const std::string& folder, const std::string& text) {
  Recordings[folder] = text;
  if (text.empty()) Recordings.erase(folder);
  std::string lines;
  for (const auto& [where, said] : Recordings) lines += where + "\t" + said + "\n";
  Prefs().SetString(UserDataManager::S().UserID() + kRecordingsKey, lines);
}

std::string SaveLessonManager::GetKey(const std::string& UserID, LESSON_TYPE lessonType,
                                      const std::string& dataType, int index) {
  return Format("{0}_{1}_{2}_{3}", UserID, lessonType, dataType, index);
}

std::string SaveLessonManager::GetPrefsName(const std::string& UserID, LESSON_TYPE lessonType,
                                            const std::string& typeName) {
  return UserID + ToString(lessonType) + typeName;
}

}  // namespace nimbra
