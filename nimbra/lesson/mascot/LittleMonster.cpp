#include "nimbra/lesson/mascot/LittleMonster.h"

#include "engine/core/Fields.h"
#include "engine/draw/Camera.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/mascot/ABStateMachine.h"

namespace nimbra {
namespace {

constexpr const char* ITEM_ROOT_BONES[] = {"Mic_joint1", "Flower_2", "joint1"};
constexpr Vec3 _init_Pos{1, -2, 0};  // out of sight
constexpr float CAMERA_Z = 3.3f;
constexpr double kRequestGap = 0.3;

struct Anchor {
  const char* name;
  Vec3 inView;  // shares of the camera's picture, and the distance from it
  Vec3 shift{0};
  bool resetsScale = false;
};

// In the order of `ZibboAncherType`.
constexpr Anchor kAnchors[] = {
    {"Default", {1, 0, CAMERA_Z}, {-0.1f, 0, 0}, true},
    {"LessonBottomCenter", {0.375f, 0, CAMERA_Z - 1}},
    {"BottomCenter", {0.5f, 0, CAMERA_Z - 1}, {0, 0, 0}, true},
    {"PostLesson", {0.5f, 0, CAMERA_Z}, {0, 0.08f, 0}},
    {"ModuleStart", {0.375f, 0, CAMERA_Z - 1}, {0, -0.22f, 0}},
    {"LessonStart", {0.2f, 0, CAMERA_Z - 1}},
    {"ZibboLobby", {0.85f, 0.02f, CAMERA_Z - 1}},
    {"Hide"},
};

const Anchor& AnchorOf(ZibboAncherType type) {
  const auto index = static_cast<size_t>(type);
  return kAnchors[index < std::size(kAnchors) ? index : 0];
}

}  // namespace

void LittleMonster::Describe(Fields& fields) {
  fields("GetStarEffect", GetStarEffect)("GetCandyEffect", GetCandyEffect);
  fields("MagicEffect", MagicEffect)("Firework", Firework);
}

void LittleMonster::SetAnimator(std::shared_ptr<ABStateMachine> an, Camera* camera) {
  bones.clear();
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
  playQueue.push_back({ToLower(anim), type});
  return true;
}

void LittleMonster::SetAncher(ZibboAncherType ancherType) {
  if (ancherType == ZibboAncherType::Hide) return object->SetLocalPosition(_init_Pos);
  const Anchor& anchor = AnchorOf(ancherType);
  if (anchor.resetsScale) object->SetLocalScale(1);
  object->SetLocalPosition(MonsterCamera ? MonsterCamera->GetView().ViewportToWorld(anchor.inView) +
                                               anchor.shift
                                         : Vec3(0));
}

void LittleMonster::HideAllEffect() {
  for (SceneObject* effect : {GetStarEffect, GetCandyEffect, MagicEffect, Firework})
    if (effect) effect->SetActive(false);
}

// Or it would act out long past events when it is shown again.
void LittleMonster::OnDisable() {
  playQueue.clear();
  FinishCallBack = nullptr;
}

void LittleMonster::OnLateUpdate() {
  if (!playQueue.empty() && waitTime < Now().realTime) {
    waitTime = Now().realTime + kRequestGap;
    _toPlay.Stop();
    _toPlay = StartRoutine(DoPlay(playQueue.front()));
    playQueue.pop_front();
  }
  if (playQueue.empty() && !_toPlay.Running()) std::exchange(FinishCallBack, nullptr)();
}

Routine LittleMonster::DoPlay(PlayParam param) {
  const std::shared_ptr<ABStateMachine> machine = _monsterAnimator;
  if (!machine || param.stateName.empty()) co_return;
  Print("DoPlay:{0}[{1}]", param.stateName, AnchorOf(param.AncherType).name);
  for (SceneObject* bone : bones)
    if (bone) bone->SetLocalScale(0.001f);
  co_await machine->PlayState(param.stateName, [&] { SetAncher(param.AncherType); });
}

}  // namespace nimbra
