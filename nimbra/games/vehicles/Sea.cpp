/*
 * Moves the parts of the ship games' scene and leaves the order of events to the game. OnCreate
 * hides them, FadeIn and FadeSky bring up the background, and the boat and the shore then come and
 * go by routines the game awaits. OnUpdate runs beside these, rocking the water and deriving the
 * toys' opacity from where the shore is, so no routine has to fade them.
 */
#include "nimbra/games/vehicles/Sea.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/games/vehicles/CargoMonster.h"
#include "nimbra/games/vehicles/Dolphin.h"
#include "nimbra/props/DriftingClouds.h"
#include "nimbra/props/MovePart_UI.h"
#include "nimbra/props/TapFigure.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

// Each frame, also in a pause, a wave rises by `step * sin(clock * kWaveSpeed + phase)`.
constexpr struct { float step, phase; } kWaves[] = {{0.3f, 1.5f}, {0.25f, 1}, {0.2f, 0.5f}};
constexpr float kWaveSpeed = 1.5f;
// The clock advances by this much a frame, so a full swell takes 2 * pi / 1.5 / 0.02, about 209
// frames, whatever their length.
constexpr float kWaveTick = 0.02f;
constexpr float kToysFadeAt = 0.8f;

}  // namespace

void Sea::Describe(Fields& fields) {
  fields("Scenery", Scenery)("Animals", Animals)("Swimmer", Swimmer);
  fields("Sky", Sky)("Clouds", Clouds)("Waters", Waters);
  fields("Boat", Boat)("BoatMover", BoatMover)("Laugh", Laugh)("Cheer", Cheer)("Places", Places);
  fields("Monsters", Monsters)("Shore", Shore)("Toys", Toys);
}

void Sea::OnCreate() {
  Scenery->alpha = 0;
  FadeSky(0);
  BoatMover->SetProgress(0);
  Shore->SetProgress(0);
}

void Sea::OnUpdate() {
  waveClock_ += kWaveTick;
  for (size_t i = 0; i < Waters.size(); ++i) {
    // The rise is added to the water's position, not set as its height, so the sums over a swell
    // make the visible movement.
    const float rise = kWaves[i].step * std::sin(waveClock_ * kWaveSpeed + kWaves[i].phase);
    Shift(Waters[i], {0, rise, 0});
  }
  // How far the monsters are from the middle, in widths of the scene: at 1 none is seen.
  const float away =
      std::abs(object->ToLocal(Shore->object->Position()).x - object->LocalRect().Center().x) /
      object->Size().x;
  // The toys are gone at 0.8 widths and nearer, half seen at 0.9 and full at 1. A free beach
  // overrides this, or they would return as the monsters leave.
  Toys->alpha = beachIsFree_ ? 0 : std::clamp((away - kToysFadeAt) / (1 - kToysFadeAt), 0.0f, 1.0f);
}

Routine Sea::FadeIn(float seconds) {
  // The land and water appear at once; the animals alone fade.
  Scenery->alpha = 1;
  co_await Over(seconds, [this](float share) {
    for (CanvasGroup* animals : Animals) animals->alpha = share;
  });
  Swimmer->Swim();
}

void Sea::FadeSky(float share) {
  Sky->SetProgress(share);
  Clouds->SetEnabled(share >= 1);
}

// --- The boat ---

Routine Sea::BoatIn(float seconds) { return Sail(BoatMover->ComeIn(seconds)); }

Routine Sea::BoatOut(float seconds) { return Sail(BoatMover->GoOut(seconds)); }

// Takes the movement ready made, so that coming and going share the sound and the change from "in"
// to "idle" on arrival.
Routine Sea::Sail(Routine way) {
  AudioManager::S().PlaySoundEffect("BoatComing", 0.2f);
  Boat->Play("in", true);
  co_await way;
  Boat->Play("idle", true);
}

// --- The monsters ---

Routine Sea::MonstersIn(float seconds) {
  MonstersPlay("walk_in");
  co_await Shore->ComeIn(seconds);
}

// Leaving uses the same walking animation as coming.
Routine Sea::MonstersOut(float seconds) {
  MonstersPlay("walk_in");
  co_await Shore->GoOut(seconds);
}

void Sea::MonstersPlay(const char* animation, const CargoMonster* except) {
  for (const CargoMonster* monster : Monsters)
    if (monster != except) monster->Spine->Play(animation, true);
}

}  // namespace nimbra
