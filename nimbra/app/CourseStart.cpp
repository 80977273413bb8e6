/*
 * Takes a course from the host's start record to its opening. The routine waits for the child's
 * record, turns away a course whose live class is already under way, fetches and reads the
 * course's JSON, loads the shared data and checks that files can be saved. Each of these checks
 * can end the start with an exit code of its own. What the later steps and the countdown need is
 * left in ApplicationManager, and the Course itself is handed on at the end.
 */
#include "nimbra/app/CourseStart.h"

#include "engine/io/Http.h"
#include "engine/io/Preferences.h"
#include "nimbra/app/CourseTypes.h"
#include "nimbra/app/PreLoaderManager.h"
#include "nimbra/app/SharedData.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/CourseDownload.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/delivery/ZipFileManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/framework/WebRequestManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

// Half an hour from its begin, a live class counts as under way.
constexpr double kLiveClassSeconds = 1800;

// Notes when the live class begins, if there is one. True while it is under way.
bool IsLiveClassOn(const std::string& courseStartTime) {
  std::optional<DateTime>& begin = ApplicationManager::S().CourseBeginTime;
  const int64_t seconds = ParseInt64(courseStartTime).value_or(0);
  if (seconds <= 0) return false;
  // This writes through the reference into ApplicationManager, where CountDown looks on each
  // update. A text that is no number, or is 0 or less, has returned before this.
  begin = DateTimeUtil::GetDateTimeFromUnix(seconds);
  const double ahead = DateTimeUtil::SecondsBetween(DateTimeUtil::LocalNow(), *begin);
  // `ahead` is negative once the class has begun. Ten minutes after the begin it is -600 and the
  // result is true; five minutes before, it is 300 and the course may start while CountDown
  // watches; after forty minutes it is -2400 and the course may start too.
  return ahead >= -kLiveClassSeconds && ahead <= 0;
}

// Reads the course's JSON, which also settles the type "0". False when it can't be read.
bool GetLessonType(const std::string& text, Course& course) {
  PrintProgress(Severity::Error, "----GetLessonType");
  try {
    std::string error = "The course is no JSON object";
    std::optional<Json> tree = ParseJson(text, &error);
    if (!tree || !tree->is_object()) throw JsonTool::ParseError(error);
    course.lessonData = std::move(*tree);
    // JSON without a "type" is accepted with no lesson read, and the course keeps the type from
    // its address, even "0".
    if (!Has(course.lessonData, "type")) return true;

    // Only "0" is replaced: by "7" if the JSON says "video", otherwise by "1". A type such as "3"
    // stays as the host gave it.
    if (course.type == "0") course.type = Member(course.lessonData, "type") == "video" ? "7" : "1";
    course.lesson = LectureDataParser::ReadLesson(course.lessonData);
    return true;
  } catch (const JsonTool::ParseError& error) {
    PrintError("Parse Json From NimbraWebRequest loaded has error");
    LogException(error);
    return false;
  }
}

BUSSINESSTYPE BusinessLineOf(const Json& lessonData) {
  if (!Has(lessonData, "business_type")) return BUSSINESSTYPE::TUVANE;
  const std::string line = TextOf(Member(lessonData, "business_type"));
  if (line == "4") {
    PrintProgress(Severity::Error, "----GetLessonType :{0}-卡罗ai知识导入课", line);
    return BUSSINESSTYPE::KALORI;
  }
  // The comparison goes by text, so the length has to be checked as well: "50" also lies between
  // "5" and "9".
  if (line.size() == 1 && line >= "5" && line <= "9") {
    PrintProgress(Severity::Error, "----GetLessonType :{0}-卡罗ai阅读课", line);
    return BUSSINESSTYPE::KALORI_read;
  }
  PrintProgress(Severity::Error, "----GetLessonType:其他-途万课");
  return BUSSINESSTYPE::TUVANE;
}

// "address,type;state"
void NoteWhetherLearned(const std::string& url) {
  const std::vector<std::string> parts = Split(url, ';');
  bool& haveLearned = ApplicationManager::S().HaveLearned;
  if (parts.size() < 2) return LogInfo(Format("不包含是否完成标记：HaveLearned={0}", haveLearned));
  // A state other than "0" counts as learned: "ADDRESS,1;0" gives false and "ADDRESS,1;1" gives
  // true.
  haveLearned = parts[1] != "0";
  PrintProgress(Severity::Error, "是否完成：{0}", haveLearned);
}

// The host may take its time. If it sends what is no record, it is asked once more.
Routine WaitForUserRecord() {
  const Object ear;
  int unreadable = 0;
  Platform().OnUnreadableRecord.Add(&ear, [&unreadable](const std::string& message) {
    // The first unreadable record leads to a second request. The next one raises the count to 2,
    // which ends the wait below without UserData, and the caller takes that as failure. Messages
    // of other names are not counted.
    if (message == "SendUserJsonInfo" && ++unreadable == 1) Platform().SendUserInfo();
  });
  co_await Until([&unreadable] { return ApplicationManager::S().UserData || unreadable > 1; });
}

// False when it can't be had; the log says why.
RoutineOf<bool> LoadCourse(std::string url, Course& course) {
  // "ADDRESS,1;0" is cut at the semicolon first and then at the comma, which leaves "ADDRESS" and
  // "1". The state is dropped here and read from the full text later.
  std::vector<std::string> pieces = Split(Split(url, ';')[0], ',');
  if (pieces.size() < 2) {
    PrintError("The course has no type behind its address, such as \",1\": {0}", url);
    co_return false;
  }
  course = {.url = pieces[0], .type = pieces[1]};

  LogInfo("==type 1:" + course.type);
  const HttpTransfer request = co_await FetchText(course.url);
  if (!request.Succeeded()) {
    PrintError("Request got http Error:{0}", Complaint(request));
    co_return false;
  }
  if (!GetLessonType(request.Body(), course)) co_return false;
  ApplicationManager::S().BusinessType = BusinessLineOf(course.lessonData);
  // `pieces` now serves the log alone; the settled type is already in `course`.
  pieces[1] = course.type;
  LogInfo("Determin Lesson:" + Join(pieces, ","));
  LogInfo("==type 2:" + course.type);
  co_return true;
}

// Returns nothing, so that a check can exit with its code and leave the routine in one co_return
// statement.
void Fail(const char* code) { ApplicationManager::ExitNimbra(code); }

}  // namespace

// The record is taken by value because the routine goes on long after the host's event, which only
// lent it, has returned.
Routine WaitToStartCourse(Proto::StartCourseData record) {
  ApplicationManager& app = ApplicationManager::S();
  PrintProgress(Severity::Error, "--WaitToStartCourse");

  co_await WaitForUserRecord();
  if (!app.UserData) co_return Fail(ExitCode::BadUserRecord);

  if (record.url().empty()) {
    PrintError(R"(StartCourse has no "url": it should hold "ADDRESS,TYPE;STATE")");
    co_return Fail(ExitCode::BadCourse);
  }
  // Asked before anything is fetched, since a class under way ends the start in any case.
  if (IsLiveClassOn(record.coursestarttime())) co_return Fail(ExitCode::LiveClassBegins);

  Course course;
  if (!co_await LoadCourse(record.url(), course)) co_return Fail(ExitCode::BadCourse);
  // CountDownPanel takes a filled address as the sign that BusinessType is this course's own.
  // LoadCourse has set the business line by now; filling the address before that would let the
  // panel announce the last course's line.
  app.Url = {.Type = course.type, .Url = course.url};

  co_await LoadAllData(record.iskestovo());
  if (!CheckSharedData()) co_return Fail(ExitCode::NoSharedData);
  if (app.SaveFilePath().empty()) {
    PrintError("The host's getCachePath names no folder, so no file can be saved");
    co_return Fail(ExitCode::CannotSave);
  }
  co_await ZipFileManager::S().BeginChecked();
  // This course does not wait for the next one's server.
  if (record.havenext()) PreLoaderManager::S().ProcessCourseData(record);

  AudioManager::S().SetBgmVolume(1);
  // The level may have been chosen before the app was last started, and holds in every course.
  Const::S().EVAL_LV_PLAYERPRF = Prefs().GetInt(Const::EVAL_LV_PLAYERPRF_STR);
  app.CoursePicUrl = record.coursepicurl();
  if (!app.CoursePicUrl.empty()) DownloadManager::S().AddSpareFile(app.CoursePicUrl);
  UserDataManager::S().DownloadNamingResource();
  // Needs the host's full text, because the address in `course` no longer has the state behind it.
  NoteWhetherLearned(record.url());
  // The course is moved away, so this has to stay the last step that uses it.
  OpenCourse(std::move(course));
}

}  // namespace nimbra
