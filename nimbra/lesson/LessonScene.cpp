#include "nimbra/lesson/LessonScene.h"

#include "engine/io/Preferences.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/course/CourseCategory.h"
#include "nimbra/delivery/CourseDownload.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/delivery/VideoPresignManager.h"
#include "nimbra/delivery/screens/DownloadPanel.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/framework/UrlParser.h"
#include "nimbra/framework/WebRequestManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/dialogs/OfflinePanel.h"
#include "nimbra/lesson/dialogs/PausePanel.h"
#include "nimbra/lesson/mascot/LittleMonsterManager.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr int kRequestSeconds = 10;
constexpr int kLongLoadMilliseconds = 1000;

VideoPresignManager::Videos VideosOf(Lecture::LectureConfig& config) {
  VideoPresignManager::Videos videos;
  for (Lecture::LessonModule& module : *config.mutable_module())
    if (module.has_video()) videos.push_back(module.mutable_video());
  for (const auto& entry : InOrder(config.videos()))
    videos.push_back(&config.mutable_videos()->at(entry.key));
  return videos;
}

// Modules ask for words and pages by number: under other keys all would be blank and mute.
template <class Item>
bool IsNumbered(const MessageMap<Item>& items, const char* name) {
  const bool numbered =
      items.empty() || std::ranges::any_of(Indexes(items.size()), [&](int number) {
        return items.contains(std::to_string(number));
      });
  if (!numbered) {
    PrintError(R"(The lesson's "{0}" have no keys "0", "1" …, but such as "{1}")", name,
               InOrder(items).front().key);
  }
  return numbered;
}

// Tells lessons without an id apart. The rest of the address may be signed anew each day.
std::string IdFor(const Lecture::Lesson& lesson, const std::string& url) {
  return lesson.course_name() + "/" + UrlParser(WithoutQuery(url)).Name();
}

// Where the mapping knows no bundle, her voice alone will do. One that should be there and isn't
// would leave her window black through a whole lesson.
bool LacksTeacher(const Lecture::Lesson& lesson) {
  FileList bundles;
  LectureDataParser::TryAddSkin(lesson.config().teacher_avatar(), bundles);
  return std::ranges::any_of(bundles, [](const UrlParser& bundle) {
    return !DownloadManager::S().GetAssetBundleByUrl(bundle);
  });
}

}  // namespace

// --- From the loading screen to the first module ---

void LessonScene::PreLoad() {
  // Every lesson starts with automatic recording, and nobody is asked about it.
  Prefs().SetInt(LessonRoom::SAVE_IS_AUTO, 1);
  Prefs().SetInt(LessonRoom::SAVE_KEY, 1);
  DownloadPanel::Open();
  WebRequestManager::S().RequestTimeout = kRequestSeconds;
}

// Leaving the course destroys this scene, hence the looks at `Alive`.
Routine LessonScene::Download() {
  const double beginDownload = Now().realTime;
  LessonRoom::S().SetIsAuto(Prefs().GetInt(LessonRoom::SAVE_IS_AUTO, 1) == 1);

  CourseDownload download;
  co_await DownloadLessonJson();
  if (Alive()) co_await QueueFiles(download);
  if (!Alive()) co_return;
  // A picture or a sound that can't be had is no reason to send the child home, but a blank and
  // mute lesson must not count as learned.
  co_await download.Fetch(CourseDownload::Measure::RoundedProgress);
  if (download.ExitIfFailed()) co_return;
  if (LacksTeacher(*Lesson)) co_return ApplicationManager::ExitNimbra(ExitCode::MissingFiles);
  Print("Total:{0:0.00}MB", DownloadManager::S().totalBytes / 1048576.0);
  Print("Download finished");

  const int loadingTime = RoundToInt((Now().realTime - beginDownload) * 1000);
  if (loadingTime > kLongLoadMilliseconds) UserDataManager::S().SendLoadingTime(loadingTime);
  Print("=================download cost(s):{0}", loadingTime / 1000.0);

  co_await InitScene();
  if (!Alive()) co_return;
  co_await EndOfFrame();
  co_await download.Hide();
  LessonManager::S().BeginLesson();
}

Routine LessonScene::DownloadLessonJson() {
  PrintProgress(Severity::Error, "DownloadLessonJson:{0}", LessonUrl);
  if (Lesson && !LessonData.is_null()) co_return;

  Print("URL OF Lesson:{0}", LessonUrl);
  const HttpTransfer transfer = co_await FetchText(LessonUrl);
  if (!transfer.Succeeded()) {
    PrintError("Request got http Error:{0}", Complaint(transfer));
    co_return ApplicationManager::ExitNimbra(ExitCode::BadCourse);
  }

  Try("Parse Json From www loaded has error", [&] {
    std::string error;
    std::optional<Json> tree = ParseJson(transfer.Body(), &error);
    if (!tree) throw std::runtime_error(error);
    LessonData = std::move(*tree);
    Lesson = LectureDataParser::ReadLesson(LessonData);
  });
}

Routine LessonScene::QueueFiles(CourseDownload& download) {
  LessonManager::S().CourseName = Lesson->course_name();
  if (Lesson->id().empty()) Lesson->set_id(IdFor(*Lesson, LessonUrl));
  const bool understood = Try("Load json Error", [&] {
    LessonAssetsUrlManager::S().Init(LessonData, Lesson);
    DataTransTool::ProcessReviewData(*Lesson->mutable_config(), ApplicationManager::S().User());
    CourseCategory::S().CurrentUseData = LessonData;
    CourseCategory::S().SetCoruseType(Lesson->type());
  });
  if (!understood) co_return;
  const Lecture::LectureConfig& content = Lesson->config();
  if (!IsNumbered(content.words(), "words") || !IsNumbered(content.book_pages(), "book_pages"))
    co_return ApplicationManager::ExitNimbra(ExitCode::BadModules);
  co_await download.Show(DataTransTool::LoadIcon(*Lesson));

  FileList files;
  co_await VideoPresignManager::S().PresignUrl(VideosOf(*Lesson->mutable_config()), files);
  Try("Process download data error", [&] {
    LectureDataParser::ParseNeedToDownLoadFile(*Lesson, LessonData, files);
    DataTransTool::AddZibbo(files);
    download.Add(files);
  });
}

Routine LessonScene::InitScene() {
  PrintProgress(Severity::Error, "--InitScene");
  const Ref<LittleMonsterManager> mascot = Mascot();
  if (mascot && mascot->showsItself) co_await mascot->LoadSkin();

  const double begin = Now().realTime;
  co_await LessonManager::S().EnterLesson(Lesson);
  Print("Enter Lesson Cost:{0}s", static_cast<float>(Now().realTime - begin));
  if (!LessonManager::S().LoadFinished())
    co_return ApplicationManager::ExitNimbra(ExitCode::BadModules);

  if (mascot) mascot->IsWord = false;
  co_await EndOfFrame();
}

// A lesson that can't be understood ends the course.
bool LessonScene::Try(const char* failure, const std::function<void()>& work) {
  try {
    work();
    return true;
  } catch (const std::exception& error) {
    PrintError(failure);
    LogException(error);
    ApplicationManager::ExitNimbra(ExitCode::BadCourse);
    return false;
  }
}

// --- While the lesson runs ---

bool LessonScene::IsPaused() const { return LessonRoom::LessonPause(); }

void LessonScene::OnPause(bool isPause) {
  LessonManager* lesson = LessonManager::TryGet();
  // Behind the loading screen there is nothing to pause.
  if (!lesson || !lesson->IsLessonStart || isPause == LessonRoom::LessonPause()) return;
  isPause ? lesson->OnPauseBtnClick() : PauseLatch::S().ResumeLesson();
}

// A pause that the child or the network has asked for, before or meanwhile, is not ended here.
void LessonScene::HoldForNotice(bool held) {
  LessonManager* lesson = LessonManager::TryGet();
  if (!lesson) return;
  if (held) {
    heldForNotice_ = !LessonRoom::LessonPause();
    PauseLatch::S().PauseLesson(true);
  } else if (std::exchange(heldForNotice_, false) && !UIManager::TryGetUI<PausePanel>() &&
             !UIManager::TryGetUI<OfflinePanel>()) {
    PauseLatch::S().ResumeLesson();
  }
}

}  // namespace nimbra
