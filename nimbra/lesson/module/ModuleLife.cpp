/*
 * Takes a module through its life in two counted steps. Step 1 says the start sentence; when that
 * is over the icon leaves and the content comes in, which leads to step 2, the story with its
 * finale and end sentence. The end of that sentence calls for the next module. `SetJsonData` has
 * to come first, since the rest reads the message it sets, and `StopModule` reports the end and
 * destroys the screen.
 */
#include "nimbra/lesson/module/ModuleLife.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Graphic.h"
#include "engine/draw/Image.h"
#include "engine/io/Preferences.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/learner/EvalRecordUtil.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/room/RunningLesson.h"
#include "nimbra/lesson/show/Applause.h"
#include "nimbra/lesson/show/CoversBackdrop.h"
#include "nimbra/lesson/show/Herald.h"
#include "nimbra/lesson/show/Places.h"
#include "nimbra/lesson/show/PlaysIn.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/brain/BrainExtends.h"
#include "nimbra/teacher/brain/BrainProxy.h"

namespace nimbra {
namespace {

constexpr Vec3 kSlide{15, 0, 0};  // the icon leaves to the left
constexpr float kSlideSeconds = 1;
constexpr float kFadeSeconds = 0.5f;

}  // namespace

void ModuleLife::Describe(Fields& fields) {
  fields("ContentGO", Optional(ContentGO))("TurnPageParent", Optional(TurnPageParent))(
      "LessonText", Optional(LessonText));
  fields("EntranceDistance", EntranceDistance)("EntranceSeconds", EntranceSeconds);
  fields("EntranceEase", EntranceEase);
  fields("IconImageName", IconImageName)("LinkName", LinkName);
  fields("PageSpeed", PageSpeed);
}

// --- What it is ---

void ModuleLife::SetJsonData(Json data, std::shared_ptr<const Lecture::Lesson> lesson,
                             const Lecture::LessonModule& mDat) {
  CurrentJsonData = std::move(data);
  LessonData = std::move(lesson);
  // Only the address is kept, so the message has to live as long as the module.
  ModuleData = &mDat;
}

// The message's name, not the tree's: that one was checked to be fit for a folder.
std::string ModuleLife::GetModuleName() const { return ModuleData->session_name(); }

bool ModuleLife::IsNewIcon() const {
  const bool isNew = ModuleRegistry::S().HasMark(ModuleName, kTallIcon);
  PrintProgress(Severity::Error, "-- {0} IsNewIcon:{1}", ModuleName, isNew ? "true" : "false");
  return isNew;
}

// --- Its life ---

void ModuleLife::Init() {
  if (LessonText) LessonText->SetText(LinkName);
  OnInit();
  BrainConfig = std::make_shared<Proto::BrainConfig>(BrainExtends::CreateConfig());
  BrainExtends::InitAnimojis(*BrainConfig->mutable_action_config(), *ModuleData, *LessonData);
  BrainProxy::S().UpdateConfig(*BrainConfig);
}

void ModuleLife::StartLesson() {
  // Its place is there already, or the last one is leaving it; all else joins gently once it has
  // gone. Scenery of its own would show double, for it moves.
  if (!HasMark(kOpening) && !object->Get<CoversBackdrop>()) {
    const Ref<Places> places = Places::OfLesson();
    Tween::Fade(object->GetOrAdd<CanvasGroup>(), 0, kFadeSeconds)
        .From()
        .With(Ease::InQuad)
        .After(places ? places->SecondsToSlide() : 0);
  }
  MakeIcon();
  UserDataManager::S().SendModuleStart(GetModuleName());
  EvalRecordUtil::NewModule(GetModuleName());
  LessonRoom::S().SendIOSModuleStart();
  IconObject ? ShowIcon() : Herald::OfLesson().Leave();
  // Comes last, because the start sentence may lead straight on to the content, which needs the
  // icon made above.
  NextStep();
}

void ModuleLife::MakeIcon() {
  std::string name = ModuleData->icon_image_name();
  // The message's picture goes first. The screen's own name counts only from 3 characters on: "ab"
  // gives no icon.
  if (name.empty() && IconImageName.size() > 2) name = IconImageName;
  if (name.empty()) return;

  // Better no icon than a white square, or no module.
  std::shared_ptr<Sprite> picture = BuiltIn().Get<Sprite>("Texture/OpenImage/" + name);
  if (!picture) return;
  if (IconObject) IconObject->SetActive(false);
  IconObject = Instantiate("UI/Icon", object);
  if (IconObject) IconObject->Child(0)->Get<Image>()->sprite = std::move(picture);
}

void ModuleLife::ShowIcon() {
  const auto picture = IconObject->Child(0);
  const bool isNew = IsNewIcon();
  if (isNew) picture->Get<Image>()->SetNativeSize();
  LessonPanel::OfLesson()->SetRectScale(picture, 0.872f, isNew ? 0.872f : 0.69f, true);
  SetDefaultEase(Ease::InOutSine);
  Tween::Scale(IconObject, 0.0f, 0.5f).From();
  Herald::OfLesson().PlayAround(picture);
}

void ModuleLife::PlayZibboModuleStart() { SetMonsterState(MonsterStateType::MODULE_START); }

void ModuleLife::PlayZibboModuleStartEnd() { SetMonsterState(MonsterStateType::MODULE_START_END); }

void ModuleLife::OnStartSentenceFinish() { Tell(OpenContent()); }

// The remark, the icon's way out and the content follow one another. Without an icon the content
// comes right after the remark.
Routine ModuleLife::OpenContent() {
  if (CanZibboSpeak()) co_await ZibboSpeak();
  if (IconObject) {
    IconObject->SetActive(true);
    Herald::OfLesson().MakeWay(*object);
    co_await Tween::MoveBy(IconObject, -kSlide, kSlideSeconds).With(Ease::InOutSine);
    Herald::OfLesson().LeaveTo(object);
  }
  ContentFadeIn();
}

// Counts as well as asks: each true uses up one remark for this user and module, so ask once per
// opening. At the limit nothing more is written.
bool ModuleLife::CanZibboSpeak() {
  const std::string key = UserDataManager::S().UserID() + ModuleName;
  const int count = Prefs().GetInt(key);
  if (count >= Const::ZIBBO_SPEAK_COUNT) return false;
  Prefs().SetInt(key, count + 1);
  return true;
}

// Each way through leads to one `NextStep`: at once without content or without an entrance time,
// else when the entrance is over. A new way has to do so too, or the story does not start.
void ModuleLife::ContentFadeIn() {
  if (IconObject) IconObject->SetActive(false);
  if (!ContentGO) return NextStep();
  ContentGO->SetActive(true);
  TweenContentGO();
}

void ModuleLife::TweenContentGO() {
  if (EntranceSeconds <= 0) return NextStep();
  // The sum is where the content starts, not where it ends: `From` lets it arrive at its own
  // place.
  Tween::Move(ContentGO, ContentGO->Position() + Vec3(EntranceDistance, 0, 0), EntranceSeconds)
      .From()
      .With(EntranceEase)
      .Then(this, [this] { NextStep(); });
}

void ModuleLife::HideContentGO() {
  if (ContentGO) ShowSoftly(*ContentGO, false);
}

// A parent with a graphic counts as the plate, unless it is the module's root or its content;
// otherwise `thing` itself is returned. `thing` must have a parent.
SceneObject& ModuleLife::PlateOf(SceneObject& thing) const {
  SceneObject& under = *thing.Parent();
  const bool isPlate = under.Get<Graphic>() && &under != object && &under != ContentGO;
  return isPlate ? under : thing;
}

Routine ModuleLife::TellStory() {
  co_await Story();
  IfAway({});
  // The story may have played the finale already; this call then does nothing.
  PlayFinale();
  SayEndSentence();
}

void ModuleLife::PlayFinale(const SceneObject* leaving) {
  // Marked before it is played, so that a failure halfway does not bring it a second time.
  if (std::exchange(finalePlayed_, true)) return;
  // Whatever fails in it, the module comes to its end.
  Guarded([&] {
    PlaysIn* place = object->Get<PlaysIn>();
    if (place) place->CloseShow();
    if (HasMark(kClosing)) return;  // its pictures hang already
    // A place with a cheer of its own gets only what was learnt; elsewhere there is applause.
    place && place->OwnCheer ? ShowLearnt(*object, Named()) : Applaud(object, Named(), leaving);
  });
}

void ModuleLife::OnEndSentenceFinish() { RunningLesson::Current().NextModule(); }

void ModuleLife::ShowWordCardOnModulesEnding(bool review) {
  const Ref<LessonPanel> panel = LessonPanel::OfLesson();
  // True only with a panel, since it is the panel's callback that sets it back. Set before the
  // call, so that a callback made at once is not overwritten.
  CardShowing = panel;
  if (panel) panel->ShowFlashCardOnModulesEnding({this, [this] { CardShowing = false; }}, review);
}

void ModuleLife::HideWordCardOnModulesEnding() {
  if (const Ref<LessonPanel> panel = LessonPanel::OfLesson()) panel->HideFlashCardOnModulesEnding();
}

// Stops the module's routines and its input but leaves the object in place; `StopModule` is what
// destroys it.
void ModuleLife::Abandon() {
  abandoned_ = true;
  CardShowing = false;
  SetEnabled(false);
  object->GetOrAdd<CanvasGroup>()->raycast = false;
  StopAllRoutines();
}

void ModuleLife::StopModule() {
  UserDataManager::S().SendModuleEnd(GetModuleName());
  LessonRoom::S().SendIOSModuleEnd();
  CurrentStep = 0;
  heldTurn_.Cancel();
  object->Destroy();
  RecordManager::S().ClearRecordAction();
}

// --- Steps ---

void ModuleLife::UpdateStep() {
  // Other steps do nothing, so a third `NextStep` only counts.
  if (CurrentStep == 1) {
    SayStartSentence();  // which may lead on at once
  } else if (CurrentStep == 2) {
    Tell(TellStory());
  }
}

void ModuleLife::NextStep() {
  // Counted before the step runs, because step 1 may lead on at once: the inner call then goes
  // from 1 to 2.
  ++CurrentStep;
  IfAway({});
  Attempt([this] { UpdateStep(); });
}

// Jumps to a step without what leads up to it: 2 starts the story without opening the content, 1
// says the start sentence again.
void ModuleLife::SetStep(int step) {
  Print("--SetStep - {0}", step);
  CurrentStep = step;
  IfAway({});
  Attempt([this] { UpdateStep(); });
}

}  // namespace nimbra
