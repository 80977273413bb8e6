/*
 * Gets a category's course list from the network or from the file saved by an earlier fetch, and
 * hands it to the lessons panel. List sets the category, type and version that the request, the
 * file name and the panel then rely on, so it has to run first. Both sources end in ShowList,
 * which closes the downloading panel and keeps the parsed list in `data`. Choose later stores the
 * picked course, from which CourseAddress is built.
 */
#include "nimbra/developer/picker/SelectLessonsManager.h"

#include <algorithm>

#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/screens/DownloadingPanel.h"
#include "nimbra/developer/picker/LessonsPanel.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/framework/WebRequestManager.h"
#include "nimbra/learner/UserDataManager.h"

namespace nimbra {
namespace {

constexpr int kSecondsForAList = 10;  // no tap gets through meanwhile

struct CourseList {
  E_COURSE_TYPE category;
  const char* type;
  const char* version;
};

// clang-format off
constexpr CourseList kLists[] = {
    {E_COURSE_TYPE::Music,      "song",       "0.0.1"},
    {E_COURSE_TYPE::Vocabulary, "vocabulary", "0.2.1"},
    {E_COURSE_TYPE::Reading,    "reading",    "0.2.1"},
    {E_COURSE_TYPE::Talk,       "talk",       "0.0.0"},
    {E_COURSE_TYPE::Assessment, "assessment", "0.0.1"},
};
// clang-format on

bool IsDev() { return ApplicationManager::S().CurrentJsonType == JSON_TYPE::TypeDev; }

// The service is picked anew at each call, so a change of CurrentJsonType affects the next list
// and the next course address alike.
std::string ServiceAddress() {
  return IsDev() ? Const::S().QUILLORY_COURSE_IP + "/api/course_config"
                 : Const::S().QUILLORY_COURSE_IP_KESTOVO + "/api/course";
}

}  // namespace

void SelectLessonsManager::OnBtnVocabularyClick(bool showList) {
  ShowLessonPancel = showList;
  List(E_COURSE_TYPE::Vocabulary);
}

void SelectLessonsManager::OnBtnReadingClick(bool showList) {
  ShowLessonPancel = showList;
  List(E_COURSE_TYPE::Reading);
}

void SelectLessonsManager::List(E_COURSE_TYPE category) {
  CourseCategory::S().CourseType = category;
  // The search result is dereferenced directly, so a category passed in here must have a row in
  // kLists.
  const CourseList& list = *std::ranges::find(kLists, category, &CourseList::category);
  type_ = list.type;
  version_ = list.version;
  StopAllRoutines();  // an earlier list would be taken for this one
  if (LoadLocalJson) {
    LogInfo("Read Json File");
    // A file that can't be read counts as empty text, which ShowList reports as missing data.
    ShowList(ReadFile(ListFile()).value_or(""));
  } else {
    LogInfo(std::string("数据从网络获取") + ToString(category));
    StartRoutine(FetchList());
  }
}

Routine SelectLessonsManager::FetchList() {
  // For Reading, the query becomes "?version=0.2.1&type=reading".
  const std::string url = Format("{0}?version={1}&type={2}", ServiceAddress(), version_, type_);
  LogInfo(url);
  const HttpTransfer reply = HttpSend(
      {.url = url, .headers = {{"x_quillory_source", "vembo"}}, .timeout = kSecondsForAList});
  co_await reply;

  if (!reply.Succeeded()) {
    PrintError("Request got http Error:{0}", Complaint(reply));
    // Empty text takes the ordinary path: the downloading panel closes, `data` becomes null and an
    // error is logged.
    ShowList("");
  } else if (!WriteFile(ListFile(), reply.Body())) {
    PrintError("Can't write {0}", ListFile());
    // The reply is dropped when it can't be saved, so `data` keeps the list from before. The
    // downloading panel must still be closed here, as ShowList is not reached.
    UIManager::TryClose<DownloadingPanel>();
  } else {
    ShowList(reply.Body());
  }
}

void SelectLessonsManager::ShowList(const std::string& text) {
  // Closing comes first so that the downloading panel goes away on each of the returns below.
  UIManager::TryClose<DownloadingPanel>();
  data = ParseJson(text).value_or(Json());
  if (!data.is_array()) return LogError("Data Is Null");
  // The list is already stored in `data` by now, even if it is not to be shown or a lessons panel
  // is already there.
  if (!ShowLessonPancel || UIManager::TryGetUI<LessonsPanel>()) return;
  if (const auto panel = UIManager::S().OpenUIPanel<LessonsPanel>()) {
    panel->Init(CourseCategory::S().CourseType, data);
  }
}

// Version and type are both in the name, as in "Json_0.2.1vocabulary", so the categories don't
// overwrite each other's lists.
std::filesystem::path SelectLessonsManager::ListFile() const {
  return ApplicationManager::SaveFilePath() + "/Json_" + version_ + type_;
}

void SelectLessonsManager::Choose(const Json& course) {
  const auto text = [&course](const char* key) { return TextOf(Member(course, key)); };
  LessonData = CourseCategory::S().CurrentUseData = course;
  // CourseID comes from "_id" and not from "course_id", which goes to LessonID. CourseAddress
  // needs CourseID, so it must be set before the address is logged below.
  CourseID = text("_id");
  LessonID = text("course_id");
  LessonName = text("course_name");
  if (IsDev()) {
    UserDataManager::S().SendLessonInfo(CourseID, text("type"), text("version"), LessonID,
                                        LessonName);
  }
  LogInfo(CourseAddress());
}

std::string SelectLessonsManager::CourseAddress() const {
  // An "_id" of "abc" ends the address in "/api/course_config/abc" for TypeDev, and otherwise in
  // "/api/course/abc?origin=app".
  return ServiceAddress() + "/" + CourseID + (IsDev() ? "" : "?origin=app");
}

int SelectLessonsManager::CompareJsonData(const Json& a, const Json& b) {
  return LessonsPanel::CompareJsonData(Member(a, "book_meta"), Member(b, "book_meta"));
}

}  // namespace nimbra
