/*
 * Runs a railway scene in which land and sky change with the time of day, a train comes and goes,
 * and a belt carries a row along. TurnTo feeds one share from 0 to 1 to FadeLand and FadeSky; the
 * times must be turned in order, as both put away only what belongs to the time just before. Drive
 * wraps sound and animation around the train's way. TrainOut starts the Crowd on Come, and
 * PlaceRow later sends it on to Go.
 */
#include "nimbra/props/railway/Railway.h"

#include <algorithm>

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Animator.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/props/DriftingClouds.h"
#include "nimbra/props/EndlessStrip.h"
#include "nimbra/props/MovePart_UI.h"
#include "nimbra/props/TapFigure.h"
#include "nimbra/props/railway/TrainCar.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

// What is not seen is hidden, which lets its pictures go.
void Fade(CanvasGroup& group, float alpha) {
  group.alpha = alpha;
  group.object->SetActive(alpha > 0);
}

void Raise(MovePart_UI& sun, float share) {
  sun.SetProgress(share);
  sun.object->SetActive(share > 0);
}

}  // namespace

void Railway::Describe(Fields& fields) {
  Groves::Describe(fields);
  fields("Lands", Lands)("Suns", Suns)("Clouds", Clouds)("CloudsStay", CloudsStay);
  fields("NightFall", NightFall);
  fields("Ground", Ground)("Veil", Veil);
  fields("Train", Train)("TrainMover", TrainMover)("Laugh", Laugh)("Cheer", Cheer)("Cars", Cars);
  fields("Skins", Skins)("MusicEffect", MusicEffect);
  fields("Belt", Belt)("Wheels", Wheels)("Row", Row)("Crowd", Crowd);
}

void Railway::OnCreate() {
  Groves::OnCreate();
  TrainMover->SetProgress(0);
  PlaceRow(Width());
  RunBelt(0);
}

// --- Times of day ---

Routine Railway::TurnTo(Time time, float seconds) {
  co_await Over(seconds, [&](float share) {
    FadeLand(time, share);
    FadeSky(time, share);
  });
}

void Railway::FadeLand(Time time, float share) {
  if (time == Day) {
    Fade(*Lands[Day], share);
    return Fade(*Ground, share);
  }
  // The train drives to the left, so the next land comes from there.
  const float veil = Veil->Size().x, edge = share * (Width() + veil) - veil / 2;
  Veil->SetActive(share > 0 && share < 1);
  // With a width of 1000 and a veil of 200, edge runs from -100 to 1100, so the veil starts and
  // ends just outside. The land's right end stays under the veil's middle until the land lies at
  // 0.
  Veil->SetAnchoredPosition({edge, 0});
  Fade(*Lands[time], share > 0);
  Lands[time]->object->SetAnchoredPosition({std::min(edge - Width(), 0.f), 0});
  // The old land stays until now, since the new one covers it only bit by bit.
  if (share >= 1) Fade(*Lands[time - 1], 0);
}

void Railway::FadeSky(Time time, float share) {
  // There is only ever one sun: the old one has gone before the new one comes.
  const float coming = time == Day ? share : std::max(2 * share - 1, 0.f);
  Raise(*Suns[time], coming);
  const int skies = std::ssize(Clouds);
  // There may be fewer skies than times; a later time then brings no clouds of its own.
  if (time < skies) {
    Fade(*Clouds[time], coming);
    Clouds[time]->object->Get<DriftingClouds>()->SetEnabled(share >= 1);
  }
  if (time == Day) return;
  if (time == Night) NightFall->SetProgress(share);
  // At share 0.25 the old sun stands at 0.5 and the new one at 0; at 0.75 they stand at 0 and 0.5.
  const float staying = std::max(1 - 2 * share, 0.f);
  Raise(*Suns[time - 1], staying);
  if (time <= skies && (time == Noon || !CloudsStay)) Fade(*Clouds[time - 1], staying);
}

// --- The train ---

Routine Railway::TrainIn(float seconds) { return Drive(TrainMover->ComeIn(seconds)); }

Routine Railway::TrainOut(float seconds) {
  Crowd->object->SetActive(true);
  Crowd->Play("Come");
  return Drive(TrainMover->GoOut(seconds));
}

Routine Railway::Drive(Routine way) {
  AudioManager::S().PlaySoundEffect("TrainEnter", 0.2f);
  Train->Play("go_in", true);
  co_await way;
  Train->Play("idle", true);
}

void Railway::Dress(Time time) {
  Train->SetSkeleton(BuiltIn().Get<Skeleton>(Skins[time]));
  for (int skin = 0; skin < kTimes; ++skin) MusicEffect[skin]->SetActive(skin == time);
}

// --- The belt ---

void Railway::RunBelt(float speed) {
  Belt->Speed = -speed;
  for (SkeletonView* wheel : Wheels) wheel->timeScale = speed > 0 ? 1 : 0;
}

void Railway::PlaceRow(float x) {
  Row->SetAnchoredPosition({x, Row->AnchoredPosition().y});
  // Asking for Come keeps Go from being started anew at each step of the slide.
  if (x > 0 && x < Width() && Crowd->IsIn("Come")) Crowd->Play("Go");
}

Routine Railway::SlideRow(float from, float to, float speed) {
  RunBelt(speed / 2);
  // From 900 to 300 at a speed of 200 takes 3 seconds; from has to be the larger one.
  co_await Over((from - to) / speed, [&](float share) { PlaceRow(Lerp(from, to, share)); });
  RunBelt(0);
}

}  // namespace nimbra
