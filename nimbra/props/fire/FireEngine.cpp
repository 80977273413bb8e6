#include "nimbra/props/fire/FireEngine.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"

namespace nimbra {
namespace {

constexpr float kNear = 0.85f, kFar = 1.2f;  // how far the jet reaches, in its drawn lengths

}  // namespace

void FireEngine::Describe(Fields& fields) {
  fields("ZibboSpine", ZibboSpine)("WaterSpine", WaterSpine)("ZibboWordRect", ZibboWordRect);
  fields("Wheels", Wheels);
}

SoundHandle FireEngine::Play(const std::string& sound, float volume) {
  return sounds_.emplace_back(SoundHandle::Play("FireFighting/" + sound, volume));
}

void FireEngine::OnDisable() {
  for (const SoundHandle& sound : std::exchange(sounds_, {})) sound.Stop();
}

void FireEngine::MoveTo(Vec3 place) {
  object->SetLocalPosition(place);
  for (SceneObject* wheel : Wheels)
    wheel->SetLocalEuler({0, 0, glm::degrees(-2 * place.x / wheel->Size().x)});
}

Routine FireEngine::Load(Ref<SceneObject> card, float seconds) {
  card->SetParent(ZibboWordRect, Keep::World);
  Tween::Scale(card, ZibboWordRect->Size().x / card->Size().x, seconds).With(Ease::Linear);
  co_await Tween::MoveLocal(card, Vec3(0), seconds).With(Ease::Linear);
}

Routine FireEngine::Aim(float degrees, float seconds) {
  co_await Tween::Rotate(WaterSpine->object->Parent(), degrees, seconds).With(Ease::Linear);
}

Completion FireEngine::StartWater() {
  WaterSpine->object->SetActive(true);
  WaterSpine->object->SetLocalScale({kNear, 1, 1});
  return WaterSpine->PlayThenLoop("start", "Idle");
}

// The further it reaches, the flatter it is.
Routine FireEngine::SweepWater(float seconds) {
  SceneObject* hose = WaterSpine->object->Parent();
  const float degrees = hose->LocalEuler().z;
  co_await Over(seconds, [&](float share) {
    const float reach = Lerp(kNear, kFar, Eased(Ease::Smooth, share));
    WaterSpine->object->SetLocalScale({reach, 1, 1});
    hose->SetLocalEuler({0, 0, degrees * kNear / reach});
  });
}

Routine FireEngine::StopWater() {
  co_await WaterSpine->Play("over");
  WaterSpine->object->SetActive(false);
}

}  // namespace nimbra
