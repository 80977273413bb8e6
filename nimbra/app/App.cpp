#include "nimbra/app/App.h"

#include "engine/media/Mixer.h"
#include "engine/ui/Input.h"
#include "nimbra/Components.h"
#include "nimbra/app/CountDown.h"
#include "nimbra/app/CourseStart.h"
#include "nimbra/app/CourseTypes.h"
#include "nimbra/app/PostLessonSetting.h"
#include "nimbra/app/PreLoaderManager.h"
#include "nimbra/app/UserRecord.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/course/ExitScene.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/developer/diagnostics/DebugUI.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Curtain.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/host/OwedAnswers.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int kAudioBufferSize = 1024;
constexpr double kBackKeyRest = 0.5;

// Whatever fails, the app goes on with the mixer as it is.
void ApplyAudioConfiguration(int bufferSize) {
  Mixer& mixer = Service<Mixer>();
  LogInfo("Audio config updated: " + mixer.Current().Text());
  if (!mixer.RequestBufferSize(bufferSize)) return LogInfo("Failed to apply audio configuration");
  LogInfo("Audio config updated: " + mixer.Current().Text());
  const int requested = Mixer::NearestBufferSize(bufferSize);
  if (const int got = mixer.Current().bufferSize; got != requested) {
    LogInfo(Format("Requested buffer size {0}, but got {1}", requested, got));
  }
}

void StopCourseServices() {
  DownloadManager::S().StopAllDownload();
  AssetBundleManager::S().UnloadAll();
  AudioManager::S().StopAllSound();
  PreLoaderManager::S().ClearTask();
  if (EffectManager* effects = EffectManager::TryGet()) effects->StopAllEffects();
}

// Without echo cancelling a recording that starts early would hear the teacher.
void SetEchoCancelling(const std::string& available) {
  if (available == "false") Const::S().VAD_START_TIME = Const::S().WORD_VAD_START_TIME = 0;
}

// A host that has started a course waits for its code. While another one runs, it gets that one's.
void RefuseCourse(const std::string& message) {
  const AppScene* scene = ApplicationManager::S().CurrenScence;
  const bool idle = !scene || dynamic_cast<const ExitScene*>(scene);
  if (idle && message == "StartCourse") ApplicationManager::ExitNimbra(ExitCode::BadCourse);
}

}  // namespace

void CheckResources() {
  if (!Stage::CurrentOrNull()) throw std::logic_error("The system needs a Stage, made before it");
  if (BuiltIn().Read("Settings.json")) return;
  throw std::runtime_error("The system's screens are not in " +
                           Stage::Current().Options().resources.string());
}

void StartApp() {
  CheckResources();
  AddComponents();
  SceneObject& home = *ApplicationManager::S().object;
  if (home.Get<App>()) throw std::logic_error("StartApp() is called once, for all courses");
  home.Add<App>();
}

void App::OnCreate() {
  Logger::Level() = Logger::LogLevel::LOG;
  ApplyAudioConfiguration(kAudioBufferSize);
  UIManager::S();  // something to show from the first frame on
  object->Add<CountDown>();
  Service<OwedAnswers>();

  ApplicationManager& manager = ApplicationManager::S();
  manager.loadingEnded.Add(this, [this] {
    playing_ = true;
    AudioManager::S().StopLoadingBGM();
  });
  manager.courseLeft.Add(this, [this] {
    playing_ = false;
    StopCourseServices();
  });
}

void App::OnEnable() {
  object->GetOrAdd<DebugUI>();
  IPlatformAdapter& host = Platform();
  host.OnStartCourse.Add(this, [this](const auto& record) { DoStartCourse(record); });
  host.OnSendUserJsonInfo.Add(this, [this](const auto& record) { TakeUserRecord(record); });
  host.ExitedLesson.Add(this, GoTestUI);
  host.OnExitApp.Add(this, [](const std::string& code) { ApplicationManager::ExitNimbra(code); });
  host.OnSetEchoCancelling.Add(this, SetEchoCancelling);
  host.OnUnreadableRecord.Add(this, RefuseCourse);
  ApplicationManager::S().UserData.reset();
  host.InitApp();
}

void App::OnDisable() {
  IPlatformAdapter& host = Platform();
  host.OnStartCourse.Remove(this);
  host.OnSendUserJsonInfo.Remove(this);
  host.ExitedLesson.Remove(this);
  host.OnExitApp.Remove(this);
  host.OnSetEchoCancelling.Remove(this);
  host.OnUnreadableRecord.Remove(this);
}

void App::OnStart() {
  Delay(1, [this] {
    AudioManager::S().InitAudioDll();
    TryGetPostLessonSetting(this);
  });
}

void App::OnUpdate() {
  if (Now().realTime < lastTime_ || !Service<Input>().WasPressed(Key::Escape)) return;
  lastTime_ = Now().realTime + kBackKeyRest;
  if (AppScene* scene = ApplicationManager::S().CurrenScence) scene->Pause(!scene->IsPaused());
}

void App::DoStartCourse(const Proto::StartCourseData& record) {
  ApplicationManager& manager = ApplicationManager::S();

  // The host need not wait for an exit. What still runs ends first, with its own child's record.
  const bool replacesAScene = manager.CurrenScence;
  if (replacesAScene) Curtain::Current().HoldPicture();
  EnterScene* scene = manager.LoadScene<EnterScene>();
  if (replacesAScene) manager.ClearCourseAway();
  object->Get<CountDown>()->Reset();
  SetTimeScale(1);

  Guarded([] { UIManager::S().ShowTransCam(); });  // without the app's windows it ends by itself
  manager.UserData.reset();
  manager.Url = {};
  earlierIsOwed_ = std::exchange(recordIsOwed_, true);
  Platform().SendUserInfo();
  manager.CourseURL = std::make_shared<Proto::StartCourseData>(record);
  // The start belongs to the enter scene: an exit or a newer start ends it, however far it has got.
  scene->StartRoutine(WaitToStartCourse(record));
}

// What is said and earned in a course belongs to the child who began it. A host that first sent
// "{}" may still say who that is.
void App::TakeUserRecord(const Lecture::AppUserData& record) {
  recordIsOwed_ = false;
  const std::string child = UserDataManager::S().UserID();
  const std::string other = UserDataManager::IdIn(record.savepath());
  if (playing_ && !child.empty() && other != child && other != claimed_) {
    PrintWarnning("SendUserJsonInfo: another child's record is refused while a course plays");
    // Of two that were owed, the first to come may have been the earlier start's. The host knows.
    if (!earlierIsOwed_) return;
    claimed_ = other;
    return Platform().SendUserInfo();
  }
  claimed_.reset();
  SendUserJsonInfoHandle(record);
}

}  // namespace nimbra
