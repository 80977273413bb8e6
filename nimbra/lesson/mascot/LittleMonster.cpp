/*
 * Places the mascot before its camera and plays the animations asked of it. `PlayAnimation` only
 * queues a request; `OnLateUpdate` starts the requests in turn, and `DoPlay` passes each to the
 * state machine and sets the anchor as each clip begins. Without an animator from `SetAnimator`, a
 * request ends at once and shows nothing. One callback serves the whole queue.
 */
#include "nimbra/lesson/mascot/LittleMonster.h"

#include "engine/core/Fields.h"
#include "engine/draw/Camera.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/mascot/ABStateMachine.h"

namespace nimbra {
namespace {

constexpr const char* ITEM_ROOT_BONES[] = {"Mic_joint1", "Flower_2", "joint1"};
constexpr Vec3 _init_Pos{1, -2, 0};  // out of sight
constexpr double kRequestGap = 0.3;

const char* NameOf(ZibboAncherType type) {
  constexpr const char* kNames[] = {
      "Default",     "LessonBottomCenter", "BottomCenter", "PostLesson",
      "ModuleStart", "LessonStart",        "ZibboLobby",   "Hide"};
  const auto index = static_cast<size_t>(type);
  return kNames[index < std::size(kNames) ? index : 0];
}

}  // namespace

void LittleMonster::Describe(Fields& fields) {
  fields("GetStarEffect", Optional(GetStarEffect))("GetCandyEffect", Optional(GetCandyEffect));
  fields("MagicEffect", Optional(MagicEffect))("Firework", Optional(Firework));
}

void LittleMonster::SetAnimator(std::shared_ptr<ABStateMachine> an, Camera* camera) {
  bones.clear();
  // The skin must already be below this object; bones that it lacks are passed over.
  for (const char* name : ITEM_ROOT_BONES)
    if (SceneObject* bone = object->Find(name)) bones.push_back(bone);
  _monsterAnimator = std::move(an);
  MonsterCamera = camera;
  SetAncher(ZibboAncherType::Hide);
}

bool LittleMonster::PlayAnimation(const std::string& anim, ZibboAncherType type,
                                  Callback<> callback) {
  if (!IsLive()) return false;
  FinishCallBack = std::move(callback);
  // States are looked up in lower case: "MoreFace" is found only as "moreface".
  playQueue.push_back({ToLower(anim), type});
  return true;
}

void LittleMonster::SetAncher(ZibboAncherType ancherType) {
  // clang-format off
  switch (ancherType) {
    case ZibboAncherType::LessonBottomCenter: return GoLessonBottomCenter();
    case ZibboAncherType::BottomCenter:       return GoDownCenter();
    case ZibboAncherType::PostLesson:         return GoPostLessonPosition();
    case ZibboAncherType::ModuleStart:        return ModuleStartPostion();
    case ZibboAncherType::LessonStart:        return object->SetLocalPosition(LeftBottom());
    case ZibboAncherType::ZibboLobby:         return GoZibboLobby();
    case ZibboAncherType::Hide:               return object->SetLocalPosition(_init_Pos);
    default:                                  return BackToDefaultPosition();
  }
  // clang-format on
}

void LittleMonster::BackToDefaultPosition() {
  object->SetLocalScale(1);
  object->SetLocalPosition(DefaultPosition());
}

void LittleMonster::GoDownCenter() {
  object->SetLocalScale(1);
  object->SetLocalPosition(BottomCenter());
}

Vec3 LittleMonster::InView(Vec3 point, Vec3 shift) const {
  // The shift is added after the conversion, in world units. Without a camera the result is the
  // origin, whatever the shift.
  return MonsterCamera ? MonsterCamera->GetView().ViewportToWorld(point) + shift : Vec3(0);
}

void LittleMonster::HideAllEffect() {
  for (const auto& effect : Refs<SceneObject>{GetStarEffect, GetCandyEffect, MagicEffect, Firework})
    if (effect) effect->SetActive(false);
}

// Or it would act out long past events when it is shown again.
void LittleMonster::OnDisable() {
  playQueue.clear();
  FinishCallBack = nullptr;
}

void LittleMonster::OnLateUpdate() {
  // Three requests made together start at about 0, 0.3 and 0.6 s. Real time keeps the queue moving
  // while the game's time stands still.
  if (!playQueue.empty() && waitTime < Now().realTime) {
    waitTime = Now().realTime + kRequestGap;
    _toPlay.Stop();
    _toPlay = StartRoutine(DoPlay(playQueue.front()));
    playQueue.pop_front();
  }
  // Reached in each frame at rest. Taking the callback out before the call makes it run once, and
  // keeps a new one that it may set by asking for another animation.
  if (playQueue.empty() && !_toPlay.Running()) std::exchange(FinishCallBack, nullptr)();
}

Routine LittleMonster::DoPlay(PlayParam param) {
  // This share keeps the machine alive during the play, even if `SetAnimator` brings in another.
  const std::shared_ptr<ABStateMachine> machine = _monsterAnimator;
  if (!machine || param.stateName.empty()) co_return;
  Print("DoPlay:{0}[{1}]", param.stateName, NameOf(param.AncherType));
  // Shrinks what the mascot holds to a thousandth, so that nothing is left over from an animation
  // that was cut off.
  for (const auto& bone : bones)
    if (bone) bone->SetLocalScale(0.001f);
  co_await machine->PlayState(param.stateName, [&] { SetAncher(param.AncherType); });
}

}  // namespace nimbra
