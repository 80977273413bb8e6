#include "nimbra/challenge/base/WeeklyQuizBase.h"

#include "engine/draw/Dissolve.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "nimbra/challenge/base/ChallengeRunner.h"
#include "nimbra/challenge/base/UIChallengeBG.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/CourseDownload.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/delivery/screens/DownloadPanel.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/FileList.h"
#include "nimbra/lesson/dialogs/PausePanel.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {
namespace {

constexpr char kMusicOffKey[] = "KEY_ENABLE_QUIZ_BG";  // despite its name, 1 is off
constexpr float kMusicLevel = 0.3f;
constexpr float kMascotLevel = 0.5f;
constexpr double kSecondsForTheRecord = 10;

}  // namespace

WeeklyQuizBase::WeeklyQuizBase(CourseKind kind) : NeedDownloadScene("Empty", kind) {}

// --- From the loading screen to the exit ---

void WeeklyQuizBase::PreLoad() {
  DownloadPanel::Open();
  room_.Open(this);
  Platform().OnLessonRecordUploaded.Add(this, [this](const auto& record) { message = record; });
}

// The runner and the music's level would outlast this scene.
void WeeklyQuizBase::Unload() {
  if (runner) runner->Destroy();
  if (musicLevelBefore_) AudioManager::S().BgmVolume = *musicLevelBefore_;
}

Routine WeeklyQuizBase::Download() {
  CourseDownload download;
  co_await download.Show(LoadUIType::Pay);
  musicLevelBefore_ = AudioManager::S().BgmVolume;
  SetOffBg(Prefs().GetInt(kMusicOffKey, 1) == 1);

  co_await download.Read(Url, WeeklyChallenge);
  if (!Alive()) co_return;
  DataTransTool::ProcessReviewData(*WeeklyChallenge.mutable_config(),
                                   ApplicationManager::S().User());
  const Lecture::WeeklyChallenge::Config& content = WeeklyChallenge.config();
  if (!content.module().empty() && content.words().empty() && content.book_pages().empty())
    co_return LeaveWithoutContent();
  FileList files;
  LectureDataParser::ParseNeedToDownLoadFile(WeeklyChallenge, files);
  download.Add(files);
  co_await download.Fetch(CourseDownload::Measure::Files);
  if (download.ExitIfFailed()) co_return;

  AudioManager::S().InitAudioDll();
  co_await Seconds(1);
  if (const auto& saveRoot = Stage::Current().Options().home; !saveRoot.empty())
    MakeFolder(saveRoot);
  StartRoutine(Next());
}

// The answers reach the host, and the child the exit, whatever fails on the way.
Routine WeeklyQuizBase::Next() {
  co_await StartRoutine(RunQuiz());
  const bool wasPlayed =
      skipped_ > 0 || !Result.empty() || WeeklyChallenge.config().module().empty();
  if (!wasPlayed) co_return LeaveWithoutContent();
  co_await SceneEnd();
}

// It must not count as done.
void WeeklyQuizBase::LeaveWithoutContent() {
  PrintError(WhyNothingIsAsked());
  ApplicationManager::ExitNimbra(ExitCode::BadModules);
}

Routine WeeklyQuizBase::OpenFrame() {
  const auto load = UIManager::S().OpenUIPanelAsync<UIChallengeBG>(RenderType::AutoScale);
  co_await load;
  BgUI = load.Panel();
  ResetBG();
  if (DownloadPanel* ui = UIManager::TryGetUI<DownloadPanel>()) co_await ui->ShowHide();

  // Not earlier: the loading screen stops all music when it goes.
  RestoreMusicLevel();
  AudioManager::S().PlayBGM("quiz_bgmusic", kMusicLevel, 1, true);
}

std::unique_ptr<Challenge> WeeklyQuizBase::CreateQuiz(const WeeklyChallengeModule& module) {
  std::unique_ptr<Challenge> quiz = Challenge::Create(this, module);
  if (!quiz) PrintError("{0} no handle!!!", module.sessiontype());
  return quiz;
}

Routine WeeklyQuizBase::PlayRuner(std::unique_ptr<Challenge> ch) {
  runner = object->Add<ChallengeRunner>();
  runner->StartRun(std::move(ch));
  co_await Until([this] { return !runner; });
}

Routine WeeklyQuizBase::SceneEnd() {
  UserDataManager::S().SendLessonStatus("QuizCorrectNum", std::ranges::count(Result, true));
  UserDataManager::S().SendLessonStatus("QuizTotalNum", std::ssize(Result));
  message.reset();  // what has come before is about an earlier course
  FinishCourse(RetryType::Finished);
  co_await UntilOrAfter(kSecondsForTheRecord, [this] { return message.has_value(); });
  if (!message) PrintWarnning("The host sent no \"LessonRecordUploaded\" in time: 0 points");
  DissolveScreen();
  co_await StartRoutine(ShowReport(message.value_or(Proto::RecordLessonArgs())));
  ApplicationManager::S().ExitLesson(WeeklyChallenge.name(), false);
}

// Once: a course that is left from its report has not been broken off.
void WeeklyQuizBase::FinishCourse(RetryType type) {
  if (std::exchange(finished_, true)) return;
  UserDataManager::S().SendQuitLesson();
  ApplicationManager::S().CourseEnd(type);
}

void WeeklyQuizBase::AnnounceReport() {
  PlayZibboSound("report", false);
  BgUI->HideProgress();
  BgUI->Celebrate();
}

// --- A question ---

void WeeklyQuizBase::SetCD(double time) { BgUI->SetCD(time); }

void WeeklyQuizBase::ShowReportResult(bool tf, bool timeOut) {
  using enum ImageColor::ColorResult;
  if (!timeOut) BgUI->ShowColor(tf ? SUCCESS : FAILURE);
  BgUI->ShowResult(tf);
  BgUI->React(tf);
}

void WeeklyQuizBase::ResetBG() {
  if (BgUI) BgUI->ShowColor(ImageColor::ColorResult::NONE);
}

void WeeklyQuizBase::KeepInSight(SceneObject& answer) { BgUI->KeepInSight(answer); }

void WeeklyQuizBase::AbandonQuestion() {
  RecordManager* recorder = RecordManager::TryGet();
  if (recorder && recorder->CurrentState() != RecordManager::State::Idle) recorder->CancelRecord();
  AudioManager::S().StopTeacher();
  FinishRecord();
  SetCD(-1);
  BgUI->ShowZibboVoice({});
}

// --- Sounds ---

float WeeklyQuizBase::PlayWordNormal(const Lecture::Word* word) {
  return word ? PlayAudio(word->normal_json(), word->normal_audio()) : 0;
}

float WeeklyQuizBase::PlayPage(const Lecture::BookPage* page) {
  return page ? PlayAudio(page->read_json(), page->read_sound()) : 0;
}

// No face is shown, but its clip is what tells the length. Without one it is the voice's own.
float WeeklyQuizBase::PlayAudio(const std::string& json, const std::string& audio) {
  if (audio.empty()) return 0;
  AudioManager::S().PlatformPlayAudio(DownloadManager::GetFilePath(UrlParser(audio)));
  float length = 0;
  Guarded([&] {
    FaceFrames frames;
    if (!json.empty()) length = BlendshapeDriver::Load(json, frames);
  });
  if (length > 0 && AudioManager::S().TeacherVoice().IsPlaying()) return length;
  const auto voice = DownloadManager::S().GetDownloadedAudio(audio);  // deletes a damaged file
  return length > 0 ? length : voice ? voice->Length() : 0;
}

SoundHandle WeeklyQuizBase::PlayZibboSound(const std::string& sound, bool showZibbo) {
  const SoundHandle line = SoundHandle::Play("ChallengeSound/" + sound, kMascotLevel);
  if (showZibbo) BgUI->ShowZibboVoice(line);
  return line;
}

float WeeklyQuizBase::BeginRecord() {
  AudioManager::S().SetBgmVolume(0);
  return PlayZibboSound("beginrecord", false).seconds;
}

void WeeklyQuizBase::SetOffBg(bool off) {
  Prefs().SetInt(kMusicOffKey, off);
  is_off = off;
  RestoreMusicLevel();
}

void WeeklyQuizBase::RestoreMusicLevel() {
  AudioManager::S().SetBgmVolume(is_off ? 0 : kMusicLevel);
}

// --- The pause ---

void WeeklyQuizBase::OnPause(bool isPause) {
  if (isPause != Paused) isPause ? Pause() : OnResume();
}

void WeeklyQuizBase::Pause() {
  if (Paused) return;
  PausePanel* panel = UIManager::S().OpenNoticeUI<PausePanel>();
  if (!panel) return;  // nothing would lead out of the pause
  panel->ShowUI({this, [this] { OnResume(); }}, {this, [this] { OnExit(); }},
                {this, [this] { OnNext(); }});
  Paused = true;
  AudioManager::S().Pause();
  UserDataManager::S().SendAppPause();
  SetTimeScale(0);
  if (RecordManager* recorder = RecordManager::TryGet()) recorder->PauseRecording();
}

void WeeklyQuizBase::OnResume() {
  Paused = false;
  UIManager::TryClose<PausePanel>();
  AudioManager::S().Resume();
  UserDataManager::S().SendAppResume();
  SetTimeScale(1);
}

void WeeklyQuizBase::OnNext() {
  if (runner) AudioManager::S().DropPaused();
  ++skipped_;
  OnResume();
  if (runner) runner->Stop();
}

void WeeklyQuizBase::OnExit() {
  Paused = false;
  SetTimeScale(1);
  FinishCourse(RetryType::Break);
  ApplicationManager::ExitNimbra(ExitCode::LeftEarly);
}

}  // namespace nimbra
