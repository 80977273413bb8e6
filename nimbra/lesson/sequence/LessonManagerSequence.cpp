// How one module follows the other.
#include "engine/draw/Camera.h"
#include "engine/screen/Screen.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/course/Standstill.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Curtain.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/module/ContentTally.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/lesson/show/Herald.h"
#include "nimbra/lesson/show/PlaysIn.h"
#include "nimbra/lesson/show/SlideOut.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/avatar/Teacher.h"

namespace nimbra {
namespace {

constexpr int kForward = 1;
constexpr int kBack = -1;

Place PlaceOf(const LessonModule& module) {
  const PlaysIn* place = module.object->Get<PlaysIn>();
  return place ? place->Where : Place();
}

}  // namespace

// --- Asking for another module ---

void LessonManager::NextModule() { Switch(kForward); }

void LessonManager::SkipBrokenModule(const Component& module) {
  LessonModule* current = LessonModule::Current();
  if (&module != current) return;
  ContentTally::OfLesson().PassOver(*current, "has failed; the log says how");
  current->Abandon();
  PauseLatch::S().DropTurns();
  NextModule();
}

bool LessonManager::CanForceNext() const {
  return ApplicationManager::S().HaveLearned && CurrentModuleIndex < ModuleCount() - 1;
}

bool LessonManager::CanForceLast() const { return CanForceNext() && CurrentModuleIndex > 1; }

void LessonManager::ForceNextModule() {
  if (CanForceNext()) ForceNextModule_OnDebugBtnDown();
}

void LessonManager::ForceNextModule_OnDebugBtnDown() {
  Print("==ForceNextModule");
  Jump(kForward);
}

void LessonManager::ForceLastModule() {
  if (!CanForceLast()) return;
  Print("==ForceLastModule");
  Jump(kBack);
}

void LessonManager::Jump(int direction) {
  PauseLatch::S().NextLesson();
  Switch(direction);
  if (left_) return;
  // With nowhere to jump to, the module that runs must not lose its turn.
  if (!switching_) return LessonRoom::LessonPause() ? PauseLatch::S().GoOn() : void();

  if (LessonModule* module = LessonModule::Current()) module->Abandon();
  LessonRoom::S().SendIOSModuleEnd();
  CancelCurrentStep();
}

// --- The switch ---

void LessonManager::Switch(int direction) {
  if (switching_ || left_) return;

  ContentTally& content = ContentTally::OfLesson();
  LessonStars& stars = LessonStars::S();
  const LessonModule* old = LessonModule::Current();
  if (!old) {
    // Before the lesson was broken off.
    content.played = CurrentModuleIndex >= 0 &&
                     !ModuleRegistry::S().HasMark(
                         LessonModuleList[CurrentModuleIndex].LessonModuleName, kOpening);
  } else if (!old->HasMark(kOpening) && !old->HasMark(kClosing)) {
    const bool wasAnswered = stars.AllNum > 1 || stars.CurrentStar > 0;
    if (wasAnswered || !content.HasPassedOver(*old)) content.played = true;
  }

  // The nearest module that can be made. Going back never reaches the opening.
  LessonModule* next = nullptr;
  int index = CurrentModuleIndex;
  const int first = direction == kBack ? 1 : 0;
  while (!next && (index += direction) >= first && index < ModuleCount()) {
    next = LoadModule(LessonModuleList[index]);
  }

  const bool endsByItself = old && old->HasMark(kClosing) && !old->IsAbandoned();
  if (!next && (direction == kBack || endsByItself)) return;
  // The closing module would report a lesson that has shown nothing as learnt.
  if (next && next->HasMark(kClosing) && content.HasFailed()) {
    next->object->Destroy();
    next = nullptr;
  }

  switching_ = true;
  if (next) CurrentModuleIndex = index;
  if (old && direction == kForward) stars.GotStarNumber += stars.GotStar;
  lessonPanel->ResetRightMaskAlphaQuick();
  StartRoutine(Replace(next));
}

// Hidden, with its data; no hook of it has run yet. Null if it has no screen.
LessonModule* LessonManager::LoadModule(const ModuleInfo& info) {
  std::string resource, icon;
  if (!info.TryGetResourse(resource, icon)) resource = info.LessonModuleName;
  const std::string screen = "LessonModule/" + resource;

  SceneObject* backstage = SceneObject::Make("Backstage", lessonPanel->LessonModuleRoot);
  backstage->SetActive(false);
  SceneObject* top = ScreenExists(screen) ? Instantiate(screen, backstage) : nullptr;
  LessonModule* module = top ? top->Get<LessonModule>() : nullptr;
  if (module) {
    top->name = module->ModuleName = info.LessonModuleName;
    top->SetActive(false);
    top->SetParent(lessonPanel->LessonModuleRoot);
    module->SetJsonData(LessonContent().GetModuleJsonData(info.Position), LessonData,
                        LessonData->config().module(info.Position));
    module->lessonIndex = info.LessonIndex;
    if (!icon.empty()) module->IconImageName = icon;
  } else {
    PrintError("LessonModule/{0} is null", info.LessonModuleName);
    const bool isKnown = ModuleRegistry::S().Find(info.LessonModuleName) != nullptr;
    ContentTally::OfLesson().PassOver(info.LessonModuleName,
                                      isKnown ? "has no screen" : "is no module of this system");
  }
  backstage->Destroy();
  return module;
}

Routine LessonManager::Replace(Ref<LessonModule> next) {
  // The host hears that the loading is done before it hears of the first module.
  if (!LessonModule::Current()) co_await NextFrame();
  if (next && !next->HasMark(kClosing) && DownloadManager::S().FilesAreGone())
    co_return LeaveWithoutFiles();
  // Whatever goes wrong with the old one or with the scenery, the new one comes.
  if (next) Guarded([&] { Places::OfLesson()->Expect(PlaceOf(*next)); });
  if (LessonModule::Current())
    co_await StartRoutine(SeeOff(LessonModule::Current(), next != nullptr));
  if (LessonModule* module = LessonModule::Current()) module->object->Destroy();
  if (left_) co_return;
  if (!next) co_return EndWithoutClosingModule();

  Print("Start Module:{0} -> {1}", next->object->name, next->ModuleName);
  Guarded([] { Places::OfLesson()->ShowNext(); });
  co_await StartRoutine(ArrangeViewFor(next));  // whatever fails in it, the module begins
  // A pause that came between two modules holds for the new one too.
  co_await Until([] { return !LessonRoom::LessonPause(); });
  switching_ = false;
  if (next) Start(*next);
}

// The last one stays in view until the lesson closes.
Routine LessonManager::SeeOff(Ref<LessonModule> old, bool slides) {
  UserDataManager::S().SendStarOfModule(LessonStars::S().GotStar);
  // It may have asked for this in the middle of its own work.
  co_await NextFrame();
  co_await Until([old] { return !old || !old->CardShowing; });
  if (!old) co_return;

  old->HideWordCardOnModulesEnding();
  if (slides) {
    Places::OfLesson()->SlideToNext();
    const std::string& next = LessonModuleList[CurrentModuleIndex].LessonModuleName;
    if (!ModuleRegistry::S().HasMark(next, kClosing)) Herald::OfLesson().Come(kSlideHides);
  }
  if (!old->HasMark(kOpening)) {
    if (slides) SlideOut(old->object);
    co_await Seconds(1.2);
  }
  if (!slides) Curtain::Current().HoldPicture();  // or the child would see the bare place
  if (old) Guarded([old] { old->End(); });
  if (old) old->StopModule();
}

Routine LessonManager::ArrangeViewFor(Ref<LessonModule> module) {
  const bool show = module->CURRENT_LESSON_TYPE() != LESSON_TYPE::Video;
  if (lessonPanel->IsFullScreen() == show) lessonPanel->SlideRightAway();
  LessonRoom& room = LessonRoom::S();
  show ? room.ShowTeacherStudent() : room.HideTeacherStudent();
  const float seconds =
      show ? lessonPanel->NormalScreen({GetModuleProgress(), CanForceNext(), CanForceLast()})
           : lessonPanel->FullScreen();
  const Camera* teacherCamera = room.LessonTeacher->MainCamera;
  if (teacherCamera && teacherCamera->Enabled() != show) ShowMascot(show);
  if (seconds > 0) co_await Seconds(seconds + 0.2);
}

void LessonManager::Start(LessonModule& module) {
  // It may ask for the next one at once, which moves the index on.
  const int index = CurrentModuleIndex;
  LessonStars& stars = LessonStars::S();
  const int starsBefore = stars.GotStarNumber;

  watch_.Stop();
  watch_ = StartRoutine(WatchOver(&module));
  module.object->SetActive(true);
  module.MakeCurrent();
  stars.GotStar = 0;
  module.Attempt([&] { LessonModule::ManagerInit(module); });
  if (module.IsAbandoned()) return;
  module.Attempt([&] { module.StartLesson(); });
  if (++LessonState > 1 && !left_)
    SaveLessonManager::S().StartModule(module.ModuleName, index, LessonModuleList[index].Position,
                                       starsBefore, stars.AllNum);
}

Routine LessonManager::WatchOver(Ref<LessonModule> module) {
  co_await Standstill();
  if (module) SkipBrokenModule(*module);
}

// What follows would be blank and mute, and count as learnt. The next start fetches the files, and
// offers to go on.
void LessonManager::LeaveWithoutFiles() {
  PrintError("The lesson's files have gone from the cache: did the system empty the folder?");
  if (Leave(RetryType::Break)) ApplicationManager::ExitNimbra(ExitCode::MissingFiles);
}

void LessonManager::EndWithoutClosingModule() {
  const ContentTally& content = ContentTally::OfLesson();
  if (LessonState == 0 || content.HasFailed()) {
    PrintError("The lesson has no module that can be played");
    left_ = true;
    IsLessonStart = false;
    SaveLessonManager::S().FinishLesson();  // there is nothing to continue
    return ApplicationManager::ExitNimbra(content.lost ? content.lost : ExitCode::BadModules);
  }
  if (started) UserDataManager::S().SendTotalStar(LessonStars::S().CurrentStar);
  RetryLesson(RetryType::Finished);
}

// --- The current module ---

std::string LessonManager::GetModuleProgress() const {
  return Format("{0}/{1}", CurrentModuleIndex + 1, ModuleCount());
}

}  // namespace nimbra
