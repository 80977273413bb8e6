/*
 * Moves the fire engine, its wheels, its hose and its water jet. Aim turns the hose, StartWater
 * shows the jet at its short reach, SweepWater lengthens it, and StopWater hides it after its last
 * animation. Sounds played here are kept, so that they can be stopped when the engine is disabled.
 */
#include "nimbra/props/fire/FireEngine.h"

#include <cmath>

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"

namespace nimbra {
namespace {

constexpr float kJetLength = 555;            // as it is drawn
constexpr float kNear = 0.85f, kFar = 1.2f;  // how far it reaches, in drawn lengths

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
  // Way over radius, taken from the place itself so that no error adds up: a wheel 100 wide at x
  // -50 is turned by 1 radian, or 57.3 degrees.
  for (SceneObject* wheel : Wheels)
    wheel->SetLocalEuler({0, 0, glm::degrees(-2 * place.x / wheel->Size().x)});
}

Routine FireEngine::Load(Ref<SceneObject> card, float seconds) {
  // Keeps its place in the world, so the card does not jump before it glides.
  card->SetParent(ZibboWordRect, Keep::World);
  Tween::Scale(card, ZibboWordRect->Size().x / card->Size().x, seconds).With(Ease::Linear);
  co_await Tween::MoveLocal(card, Vec3(0), seconds).With(Ease::Linear);
}

Routine FireEngine::Aim(float degrees, float seconds) {
  co_await Tween::Rotate(WaterSpine->object->Parent(), degrees, seconds).With(Ease::Linear);
}

Completion FireEngine::StartWater() {
  Reach(kNear);
  WaterSpine->object->SetActive(true);
  return WaterSpine->PlayThenLoop("start", "Idle");
}

Completion FireEngine::StartWaterTo(Vec3 place) {
  SceneObject* jet = WaterSpine->object;
  // Points from the aim back to the jet, which is drawn to the left. An aim 300 left and 400 up
  // gives -53 degrees and a reach of 500 / 555, about 0.9.
  const Vec3 way = jet->LocalPosition() - jet->Parent()->ToLocal(place);
  jet->SetLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))});
  const Completion started = StartWater();
  // Comes after StartWater, which sets the short reach.
  Reach(glm::length(way) / kJetLength);
  return started;
}

// What splashes at its end keeps its size.
void FireEngine::Reach(float lengths) {
  WaterSpine->ShiftBone("jet", Vec2(0), {lengths, 1});
  for (const char* end : {"splash", "drops"})
    WaterSpine->ShiftBone(end, {kJetLength * (1 - lengths), 0}, Vec2(1));
}

// The further it reaches, the flatter it is.
Routine FireEngine::SweepWater(float seconds) {
  SceneObject* hose = WaterSpine->object->Parent();
  const float degrees = hose->LocalEuler().z;
  co_await Over(seconds, [&](float share) {
    const float reach = Lerp(kNear, kFar, Eased(Ease::Smooth, share));
    Reach(reach);
    // From the near reach to the far one, an angle of -24 degrees shrinks to -17.
    hose->SetLocalEuler({0, 0, degrees * kNear / reach});
  });
}

Routine FireEngine::StopWater() {
  co_await WaterSpine->Play("over");
  WaterSpine->object->SetActive(false);
}

}  // namespace nimbra
