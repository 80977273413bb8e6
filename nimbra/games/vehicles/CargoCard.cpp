/*
 * Shows one word's picture and moves it between the places of a game. Deal clears the card and
 * stands it in a place; from there a right answer leaves by Land or FlyTo, and a wrong one wobbles
 * in ErrorRotate or returns by FlyBack. The movements are routines and tweens that write the same
 * scale, rotation and position, so MoveInto ends them before it takes the card elsewhere. CanDrag
 * goes false on the way and tells callers which cards still wait.
 */
#include "nimbra/games/vehicles/CargoCard.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/draw/Graphic.h"
#include "engine/motion/Tween.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/parts/ShowPhoto.h"
#include "nimbra/props/DropTarget.h"
#include "nimbra/props/Hop.h"
#include "nimbra/props/Pulse.h"
#include "nimbra/props/ShowAnew.h"

namespace nimbra {
namespace {

constexpr float kFullTurn = 2 * std::numbers::pi_v<float>;
constexpr float kWobbleDegrees = 10;
constexpr float kWobbleSpeed = 24;  // radians a second
constexpr float kArcSeconds = 1;
constexpr float kBumpSeconds = 0.3f;

}  // namespace

void CargoCard::Describe(Fields& fields) {
  TouchItem::Describe(fields);
  fields("Picture", Picture)("Paper", Paper)("Frame", Optional(Frame))("Effect", Effect);
}

void CargoCard::Deal(int word, SceneObject* place, Look look) {
  // Ends tweens left from the last round, which would otherwise go on moving the card in its new
  // place.
  PutAway();
  object->SetParent(&*Ref(place));
  object->SetLocalRotation(kNoRotation);
  object->SetLocalScale(1);
  // Footing measures the parent's rectangle, so the parent must be set before this.
  object->SetLocalPosition(Footing(1));
  object->SetActive(true);

  // The look is remembered in the same call, because Shows later picks the test for twins by it.
  ChoosePhoto(*Picture, word, amongPhotos_ = look == Look::Live);
  look == Look::Animated ? Picture->Show(word) : Picture->ShowStill(word);
  StandsFor = word;
  Dye(kWhite);
}

bool CargoCard::Shows(int word) const {
  return StandsFor == word || (amongPhotos_ ? PhotosAreTwins : WordsAreTwins)(Word(), word);
}

void CargoCard::PutAway() {
  CanDrag = false;
  Tween::KillAll(object);
  object->SetActive(false);
  Effect->SetActive(false);
  if (!Frame) Frame = object->GetOrAdd<Pulse>();
  Frame->Stop();
  Picture->Clear();
  StandsFor = -1;
}

void CargoCard::Dye(Color color) {
  Paper->color = color;
  Picture->SetColor(color);
}

// If Frame was left unset, PutAway fills it in, so a Deal or PutAway has to come first.
void CargoCard::StartBlinking() { Frame->Start(); }

void CargoCard::ShakeScale() {
  EndShake();
  shake_ = StartRoutine(Bump());
}

Routine CargoCard::Bump() {
  co_await Over(kBumpSeconds, [this](float share) {
    // The offset runs from -0.15 to 0.15. At the ends 44 * 0.0225 is 0.99, so the scale is 1.001;
    // in the middle it is 1.1.
    const float offset = (share - 0.5f) * kBumpSeconds;
    object->SetLocalScale(1 + 0.1f * Clamp01(1 - 44 * offset * offset));
  });
  object->SetLocalScale(1);
}

void CargoCard::EndShake() {
  // A card at rest keeps its scale, which Land may have set to something other than 1.
  if (!IsShaking()) return;
  shake_.Stop();
  object->SetLocalScale(1);
}

// Where its pivot lies when it stands on the middle of its parent's lower edge.
Vec3 CargoCard::Footing(float scale) const {
  const auto foot = [](const Rect& rect) { return Vec2(rect.Center().x, rect.min.y); };
  // For a parent and a card that both reach 50 below their pivots, scale 1 gives y = -50 + 50 = 0,
  // and scale 0.5 gives -50 + 25 = -25.
  return {foot(object->Parent()->LocalRect()) - foot(object->LocalRect()) * scale, 0};
}

// --- Right ---

void CargoCard::MoveInto(SceneObject* place) {
  CanDrag = false;
  // A bump, wobble or arc still running would overwrite the scale, rotation or position set from
  // here on.
  StopAllRoutines();
  Tween::KillAll(object);
  // The world position is kept, so that a flight starts where the card is seen.
  object->SetParent(place, Keep::World);
  object->SetLocalRotation(kNoRotation);
  if (Picture->IsAnimated()) Picture->Loop();
}

void CargoCard::Land(SceneObject* place, float scale) {
  MoveInto(place);
  object->SetLocalScale(scale);
  object->SetLocalPosition(Footing(scale));
  ShowAnew(*Effect);
}

void CargoCard::FlyTo(SceneObject* place, float seconds, Ease ease) {
  // This must precede StartRoutine, since it stops the card's routines and would end the flight
  // too.
  MoveInto(&*Ref(place));
  StartRoutine(Fly(seconds, ease));
}

Routine CargoCard::Fly(float seconds, Ease ease) {
  // Not awaited: the card grows or shrinks while it moves, over the same time.
  Tween::Scale(object, 1.0f, seconds).With(ease);
  co_await Tween::MoveLocal(object, Footing(1), seconds).With(ease);
  ShowAnew(*Effect);
}

// --- Wrong ---

void CargoCard::ErrorRotate() {
  // Comes before StopAllRoutines, which would leave a bump half done at its swollen scale.
  EndShake();
  StopAllRoutines();
  StartRoutine(Over(kFullTurn / kWobbleSpeed, [this](float share) {
    // It leans 10 degrees one way at share 0.25 and the other way at 0.75; the end is set to
    // exactly 0.
    object->SetLocalEuler({0, 0, share < 1 ? kWobbleDegrees * std::sin(share * kFullTurn) : 0});
  }));
}

void CargoCard::FlyBack() { StartRoutine(Arc()); }

Routine CargoCard::Arc() {
  // Taken in world space before GoBack moves the card, then converted for the parent it has
  // afterwards.
  const Vec3 dropped = object->Position();
  GoBack();
  const Vec3 from = object->Parent()->ToLocal(dropped);
  const Vec3 home = object->LocalPosition();

  CanDrag = false;
  co_await Over(kArcSeconds,
                [&](float share) { object->SetLocalPosition(OnHop(from, home, share)); });
  object->SetLocalPosition(home);
  CanDrag = true;
}

// --- While it is dragged ---

void CargoCard::OnPressed(PointerEvent&) { lastTarget_ = nullptr; }

// A press clears the target, so a tap without movement leaves none.
void CargoCard::OnMoved(PointerEvent&) { lastTarget_ = Target(); }

DropTarget* CargoCard::LastTarget() const { return lastTarget_; }

}  // namespace nimbra
