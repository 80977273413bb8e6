/*
 * Stages the loading of the truck and the start of the plane as routines for a caller to await in
 * turn. Truck and rail move between points that FitInto lays out, so it has to run before them.
 * Load hands a card over from rail to truck, and RailOut and DriveOut each destroy what is still
 * in their own keeping.
 */
#include "nimbra/props/Airfield.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"

namespace nimbra {
namespace {

constexpr char kIdle[] = "2_daiji";
constexpr float kSkySeconds = 1;
constexpr float kDriveSeconds = 3;
constexpr float kClimbSeconds = 8;
constexpr float kRailSeconds = 0.6f;
constexpr float kRailWay = 1.5f;  // in views: its belt is wider than one

}  // namespace

void Airfield::Describe(Fields& fields) {
  fields("Sky", Sky)("Land", Land)("Rail", Rail)("EffectGo", EffectGo)("PlaneAnim", PlaneAnim);
  fields("Car", Car)("Body", Body)("Truck", Truck)("Driver", Driver)("Cargo", Cargo);
  fields("Flight", Flight);
  fields("CarCome", CarCome)("CameraMove", CameraMove)("Flay", Flay);
}

void Airfield::FitInto(const SceneObject& area, float truckScale) {
  const float scale = ScaleToFit(object->Size(), area.Size());
  object->SetLocalScale({scale, scale, 1});
  Body->SetLocalScale(truckScale);

  // The area's width in this object's own units: 1920 at a scale of 0.5 is 3840. The truck waits
  // that far to the right of its stop, the rail one and a half times as far.
  const float view = area.Size().x / scale;
  for (const auto& [mover, way] : {std::pair{&*Car, view}, {&*Rail, kRailWay * view}}) {
    mover->StartPos->SetLocalPosition(mover->EndPos->LocalPosition() + Vec3(way, 0, 0));
    mover->OutPos->SetLocalPosition(mover->EndPos->LocalPosition() - Vec3(way, 0, 0));
    mover->Follow();
  }
  for (MovePart_UI* part : Sky) part->Follow();
}

Completion Airfield::Play(std::string_view move, bool loop) {
  Driver->Play(move, loop);
  return Truck->Play(move, loop);
}

Completion Airfield::PlayThenIdle(std::string_view move) {
  Driver->PlayThenLoop(move, kIdle);
  return Truck->PlayThenLoop(move, kIdle);
}

Routine Airfield::ShowSky() {
  co_await Over(kSkySeconds, [this](float share) {
    for (MovePart_UI* part : Sky) part->SetProgress(share);
  });
}

Routine Airfield::DriveIn() {
  Play("1_jinchang", true);
  co_await Car->ComeIn(kDriveSeconds);
  Play(kIdle, true);
}

Routine Airfield::DriveOut() {
  Play("1_jinchang", true);
  co_await Car->GoOut(kDriveSeconds);
  Play(kIdle, true);
  Cargo->DestroyChildren();
}

Routine Airfield::RailIn() { co_await Rail->ComeIn(kRailSeconds); }

Routine Airfield::RailOut() {
  co_await Rail->GoOut(kRailSeconds);
  for (FreightCard* card : Rail->Rect->FindAllBelow<FreightCard>()) card->object->Destroy();
}

Routine Airfield::Load(Ref<FreightCard> card, float step, float seconds, float rise) {
  // The card joins Cargo only after its flight, so loads must run one after another, or two cards
  // would head for the same place. With a rise, the third card (loaded is 2) gets x 0 and y rise.
  const int loaded = Cargo->ChildCount();
  const Vec3 place =
      rise > 0 ? Vec3(step * (loaded % 2), rise * (loaded / 2), 0) : Vec3(step * loaded, 0, 0);
  // Cancels the body's scale, so that a step of 100 on a truck at 0.5 becomes 200 in its local
  // units.
  const Vec3 to = place / Body->LocalScale().x;
  card->object->SetParent(Body, Keep::World);  // before the wheels, until it stands behind the side
  const Vec3 from = Cargo->ToLocal(card->object->Position());
  co_await Over(seconds, [&](float share) {
    card->object->SetPosition(Cargo->ToWorld(Lerp(from, to, share)));
  });
  card->object->SetParent(Cargo, Keep::World);
  card->Sparkle();
}

// The waits go with the keys of the plane's clip.
Routine Airfield::Board() {
  Play("6_daiji2", true);
  EffectGo->SetActive(false);
  const Vec3 above{0, object->Size().y, 0};
  // Not awaited: the climb takes 8 seconds and the phases below add up to 5, so it outlasts this
  // routine.
  Tween::MoveLocal(Flight, Flight->LocalPosition() + above, kClimbSeconds).With(Ease::InSine);
  PlaneAnim->SetEnabled(true);
  PlaneAnim->SetTrigger("Play");
  for (const auto& [speed, seconds] :
       {std::pair{CarCome, 1.25}, {0, 1.35}, {CameraMove, 0.9}, {Flay, 1.5}}) {
    Land->Speed = speed;
    co_await Seconds(seconds);
  }
}

Routine Airfield::TakeOff() {
  co_await Seconds(2);
  // The factor applies to what is left of the speed, so it falls faster than evenly, and a share
  // of 1 brings it to 0.
  co_await Over(0.5f, [this](float share) { Land->Speed *= 1 - share; });
}

}  // namespace nimbra
