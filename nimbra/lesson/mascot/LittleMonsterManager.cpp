/*
 * Runs the mascot as a state machine. The state in `current_` ticks until it ends; then `GoToHide`
 * moves on to the `Target` of its row or to hiding. `kStates` tells what each state plays, and
 * `ChangeState` turns such a row into a sound and an animation on `ZibboMonster`. An interruption
 * takes the place of the current state and makes the manager refuse other requests until it is
 * dropped. `LoadSkin` has to give the view its animator before an animation can show.
 */
#include "nimbra/lesson/mascot/LittleMonsterManager.h"

#include "engine/core/Fields.h"
#include "engine/draw/Camera.h"
#include "engine/model/Colliders.h"
#include "engine/model/Light.h"
#include "engine/model/ModelAnimation.h"
#include "engine/screen/Screen.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/mascot/ABStateMachine.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/camera/StickerManager.h"

namespace nimbra {
namespace {

using enum MonsterStateType;
using enum ZibboAncherType;

// What one state plays. A null animation or sound means none, and without a `Target` an ordinary
// state is followed by hiding.
struct StateRow {
  const char* name;
  const char* animation = nullptr;
  ZibboAncherType anchor = Default;
  const char* sound = nullptr;  // below "MonsterSound/"
  float volume = 0.5f;
  std::optional<MonsterStateType> Target;  // what follows it
  bool IsLoop = false;
  bool HadHide = false;  // its animation takes it off the screen
};

// In the order of `MonsterStateType`.
// clang-format off
constexpr StateRow kStates[] = {
    {"IDLE", "idle"},
    {.name = "MIC", .animation = "mic_start", .Target = MIC_END, .IsLoop = true},
    {.name = "MIC_END", .animation = "mic_end", .HadHide = true},
    {"REVIEW_POSITIVE", "positive_applasue", Default, "review_positive"},
    {"REVIEW_NEGATIVE"},
    {"REVIEW_MUTE"},
    {"REVIEW_COMMAND_WORD", "mic_review_start"},
    {"REVIEW_COMMAND_READING", "mic_review_start"},
    {"CALL_KID_BACK",   "CallKidBack",   BottomCenter, "FaceLose_Clip",     0.3f, KID_IS_BACK},
    {"KID_IS_BACK",     "KidIsBack",     BottomCenter, "FaceComeBack_Clip", 0.3f},
    {"LIGHT_DIM",       "LightDim",      BottomCenter, "DarkLight",         0.5f, LIGHT_DIM_BACK},
    {"LIGHT_DIM_BACK",  "LightDimBack",  BottomCenter, "LightDimBack"},
    {"MORE_FACE",       "MoreFace",      BottomCenter, "MoreFace",          0.5f, MORE_FACE_BACK},
    {"MORE_FACE_BACK",  "MoreFaceBack",  BottomCenter, "MoreFaceBack"},
    {"NO_SPEAK",        "NoSpeak",       BottomCenter, "ThreeNoSpeak",      0.5f, EXIT_INTERRUPT},
    {.name = "MAGIC_GO", .anchor = Hide, .IsLoop = true},
    {"MAGIC_BACK",      "MagicBack"},
    {"ENTER_INTERRUPT", "EnterInterrupt"},
    {"EXIT_INTERRUPT",  "ExitInterrupt"},
    {"NOISE",           "Noise",         BottomCenter, "NoiseClip",         0.5f, EXIT_INTERRUPT},
    {"FACE_CLOSE",      "FaceClose",     BottomCenter, "FaceTooClose",      0.5f, FACE_CLOSE_BACK},
    {"FACE_CLOSE_BACK", "FaceCloseBack", BottomCenter, "FaceCloseBack"},
    {"SHAKE",           "Shake",         BottomCenter, "Shake",             0.5f, SHAKE_BACK},
    {"SHAKE_BACK",      "ShakeBack",     BottomCenter, "ShakeBack"},
    {"POSITIVE", "positive_applasue"},
    {"NEGATIVE"},
    {.name = "MODULE_START", .animation = "ModuleStart1", .anchor = ModuleStart, .IsLoop = true},
    {.name = "MODULE_START_END", .animation = "ModuleStart3", .anchor = ModuleStart, .HadHide = true},
    {.name = "LESSON_START", .animation = "startclass_letter_start", .anchor = LessonStart,
     .Target = LESSON_START_END, .IsLoop = true},
    {.name = "LESSON_START_END", .animation = "startclass_letter_end", .anchor = LessonStart,
     .HadHide = true},
    {.name = "POST_LESSON", .animation = "cosplay_dhb_idle", .anchor = PostLesson,
     .Target = POST_LESSON, .IsLoop = true},
    {.name = "POST_LESSON_START", .animation = "cosplay_dhb_start", .anchor = PostLesson,
     .Target = POST_LESSON},
};
// clang-format on
static_assert(std::size(kStates) == static_cast<size_t>(POST_LESSON_START) + 1);

// The enum's value is the index. The assertion above checks only the number of rows, so a row out
// of order would give a state another one's name and animation.
const StateRow& RowOf(MonsterStateType state) { return kStates[static_cast<int>(state)]; }

}  // namespace

const char* ToString(MonsterStateType state) { return RowOf(state).name; }

LittleMonsterManager::LittleMonsterManager() : showsItself(ApplicationManager::MonsterOpen) {
  NotDestroy = false;
}

void LittleMonsterManager::Describe(Fields& fields) {
  fields("ZibboMonster", ZibboMonster)("monsterCamera", monsterCamera);
  fields("showsItself", showsItself);
}

// --- Its look ---

Routine LittleMonsterManager::LoadSkin() {
  const ApplicationManager& app = ApplicationManager::S();
  const Assetbundle::SkinConfig* worn = app.WearSkinByTeacher(AITeacher::Zibbo);
  // Up to the clone below, each way out leaves the view as it was.
  const auto loader = worn ? AssetBundleManager::S().GetLoaderByPath(worn->path()) : nullptr;
  if (!loader) co_return;
  const auto request = loader->LoadAssetAsync();
  co_await request;
  const SceneObject* model = request.Asset();
  if (!model) co_return;

  const Ref<SceneObject> skin = model->Clone(ZibboMonster->object);
  ResetTRS(skin);
  skin->SetActive(true);
  const auto machine =
      std::make_shared<ABStateMachine>(app.SkinConfigs->config(), skin->GetOrAdd<ModelAnimation>());
  co_await machine->Init({"startclass_word_01", "startclass_read_01"});
  // Has to follow the clone, because the view looks for the bones of the skin below itself.
  ZibboMonster->SetAnimator(machine, monsterCamera);

  skin->name = LITTLE_MONSTER_TAG;
  SetLayer(skin, LayerNamed("Monster"));
  // Keeps the lights that come with the skin from lighting other layers.
  for (Light* light : skin->FindAllBelow<Light>()) light->layers = LayerMask::Only(skin->layer);
  BoxCollider* box = skin->Add<BoxCollider>();
  box->extent = Vec3(1 / 3.0f);
  box->center = {0, 1 / 6.0f, 0};
  Show(false);
}

void LittleMonsterManager::Show(bool show) {
  monsterCamera->SetEnabled(show);
  ZibboMonster->object->SetActive(show);
}

void LittleMonsterManager::ChangeToPauseDepth(bool isPause) {
  monsterCamera->depth = isPause ? -1 : 10;
}

// --- Its states ---

bool LittleMonsterManager::IsInterrupted() const {
  // Goes by the type of the state, not by `Interrupt`: during the leave that flag is already down,
  // yet the interruption still holds the mascot.
  return dynamic_cast<const InterruptState*>(current_.get());
}

// The manager keeps ownership. Use the pointer at once, as the next change of state may free what
// it points to.
LittleMonsterState* LittleMonsterManager::SetMonsterState(MonsterStateType state) {
  if (IsInterrupted()) return nullptr;
  MonsterState = state;
  const auto next = std::make_shared<NormalState>(*this, state, RowOf(state).IsLoop);
  DoChangeState(next);
  // The old state's `Finished` may have asked for yet another one.
  return current_ == next ? next.get() : nullptr;
}

void LittleMonsterManager::SetMonsterInterruptState(MonsterStateType state, bool ui) {
  PrintProgress(Severity::Error, "----SetMonsterInterruptState{0}", state);
  if (IsInterrupted()) return;
  Interrupt = true;
  // The state gets the `Target` itself, such as KID_IS_BACK for CALL_KID_BACK, since
  // `SetMonsterState` would refuse to go there while the interruption holds.
  DoChangeState(std::make_shared<InterruptState>(*this, state, RowOf(state).Target, ui));
  Print("InterruptState:{0}", state);
}

void LittleMonsterManager::SetMonsterExitInterrupt(bool /*force*/) {
  // Lowering the flag lets only the first call through; another one during the leave finds it
  // false and does nothing.
  if (!IsInterrupted() || !std::exchange(Interrupt, false)) return;
  currentTick.Stop();
  StartRoutine(BreakingState(current_));
}

void LittleMonsterManager::DropInterrupt() {
  if (!IsInterrupted()) return;
  Interrupt = false;
  // Has to come before `GoToHide`, which would otherwise follow the interruption's `Target` and be
  // refused by `SetMonsterState`.
  current_ = nullptr;
  GoToHide();
}

void LittleMonsterManager::DoChangeState(StatePointer state) {
  const LittleMonsterState& entering = *state;
  Print("Enter State:{0} {1}", TypeName(typeid(entering)), state->State);
  // The order matters here. `current_` is already the new state when the old one breaks, because
  // breaking may ask for yet another; the comparison then keeps a state that was overtaken from
  // ticking. This call may itself run inside the old tick, by way of `GoToHide`, so that tick is
  // stopped last.
  const RoutineHandle oldTick = currentTick;
  const StatePointer old = std::exchange(current_, state);
  if (old) StartRoutine(BreakingState(old));
  if (current_ == state) currentTick = StartRoutine(TickingState(state));
  oldTick.Stop();
}

Routine LittleMonsterManager::TickingState(StatePointer state) {
  co_await state->Ticking();
  // A state that holds stays current after its tick, until another replaces it.
  if (!state->Holds()) GoToHide();
}

// An interruption ends in the lesson's resume, which drops it.
Routine LittleMonsterManager::BreakingState(StatePointer state) { co_await state->Breaking(); }

// Follows the rows: MIC leads to MIC_END, which has no `Target`, so hiding comes next. MIC_END has
// `HadHide`, which makes the argument false, as its animation has already taken the mascot away;
// after IDLE it is true. With no current state it is true as well.
void LittleMonsterManager::GoToHide() {
  const StateRow* ended = current_ ? &RowOf(current_->State) : nullptr;
  if (ended && ended->Target) {
    SetMonsterState(*ended->Target);
  } else {
    DoChangeState(std::make_shared<HideState>(*this, !(ended && ended->HadHide)));
  }
}

void LittleMonsterManager::AddStarGet() {
  // From 0, two calls try a sticker and the third plays POSITIVE and starts over. From the initial
  // 3, the first call makes 4 and gets POSITIVE at once. The count returns to 0 even if an
  // interruption refuses the state.
  if (++StarGet < 3) return StickerManager::S().TryShowPositiveSticker();
  SetMonsterState(POSITIVE);
  StarGet = 0;
}

// --- What the states play ---

RoutineHandle LittleMonsterManager::ChangeState(MonsterStateType state) {
  if (!showsItself) return {};
  MonsterState = state;
  const StateRow& row = RowOf(state);
  // This row has no animation that would carry its anchor to the view, so the anchor is set
  // directly.
  if (state == MAGIC_GO) ZibboMonster->SetAncher(row.anchor);
  if (state == POST_LESSON_START) {
    // Comes before the animation, because the view works out its place from this camera when a
    // clip begins. The picture now ends at three quarters of the screen's width.
    const Vec3 place = monsterCamera->object->LocalPosition();
    monsterCamera->viewport = {0, 0, 0.75f, 1};
    monsterCamera->object->SetLocalPosition({0, place.y, place.z});
  }
  if (row.sound)
    AudioManager::S().PlayZibboAudio(Format("MonsterSound/{0}", row.sound), row.volume);
  // An empty handle means that the row has no animation to wait for.
  return row.animation ? SetMonsterAnimation(row.animation, row.anchor) : RoutineHandle();
}

void LittleMonsterManager::ClearEffect() { ZibboMonster->HideAllEffect(); }

float LittleMonsterManager::PlayAni(const std::string& state, const std::string& audio) {
  SetMonsterAnimation(state, Default);
  return AudioManager::S().PlayZibboAudio(audio, 0.3f);
}

RoutineHandle LittleMonsterManager::PlayIdle() {
  if (!ZibboMonster->HasAnimator()) return {};
  return SetMonsterAnimation(RowOf(IDLE).animation, Default);
}

RoutineHandle LittleMonsterManager::SetMonsterAnimation(const std::string& anim,
                                                        ZibboAncherType type) {
  PrintProgress(Severity::Error, "----SetMonsterAnimation:{0},->max_ani_module_start", anim);
  playing_.Stop();  // the view tells only the last one who asked
  return playing_ = StartRoutine(Play(anim, type));
}

Routine LittleMonsterManager::Play(std::string anim, ZibboAncherType type) {
  const Completion played = Completion::Pending();
  ZibboMonster->PlayAnimation(anim, type, {this, [played] { played.Complete(); }});
  // A view that is hidden forgets its callback, and one that is already hidden refuses the
  // request. Without the second test the wait would never end in either case.
  co_await Until([&] { return played.Ended() || !ZibboMonster->IsLive(); });
}

float LittleMonsterManager::PlayLessonStartEndAudio(const Lecture::Lesson& data) {
  const bool review = DataTransTool::IsReview(data);
  // Later lines win: an alphabet lesson of words plays "AlphabetStart" even as a review, while a
  // lesson of reading is never tested for the alphabet.
  std::string clip = review ? "review_reading_start" : "classreading_start";
  if (IsWord) clip = review ? "review_word_start" : "classword_start";
  if (IsWord && DataTransTool::IsAlphabet(data)) clip = "AlphabetStart";
  return AudioManager::S().PlayAudioClip("MonsterSound/" + clip, 0.5f);
}

}  // namespace nimbra
