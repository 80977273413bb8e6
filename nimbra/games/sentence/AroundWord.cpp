/*
 * Moves a word piece through its states: the flight off its slot, circling between three points,
 * the hold under a finger, then circling again or rest on the slot. Flight and circling share the
 * handle move_, and each change of state stops it first, or two routines would set the position.
 * PointS has to be filled before MoveToImageF, which also brings the motion values that circling
 * and holding use.
 */
#include "nimbra/games/sentence/AroundWord.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"

namespace nimbra {
namespace {

constexpr float kSpeedSpread = 10;

}  // namespace

void AroundWord::Describe(Fields& fields) {
  TouchItem::Describe(fields);
  fields("ThisT", ThisT)("EffectOk", EffectOk)("Reach", Reach);
}

void AroundWord::MoveToImageF(Motion motion) {
  motion_ = motion;
  CanDrag = true;
  Reach->SetActive(true);
  StopAround();
  move_ = StartRoutine(MoveToImage());
}

Routine AroundWord::MoveToImage() {
  flying_ = true;
  const Vec3 from = object->LocalPosition();
  const float turn = RandomInt(0, 2) == 0 ? -360 : 360;
  co_await Over(motion_.UseTime, [&](float share) {
    // The flight ends at the first corner, which is why PointIndex starts at 1.
    object->SetLocalPosition(Lerp(from, PointS[0], share));
    object->SetLocalEuler({0, 0, turn * share});
    object->SetLocalScale(Lerp(kRestScale, motion_.Scal.x, share));
  });
  object->SetLocalRotation(kNoRotation);
  flying_ = false;
  co_await AroungMove();
}

void AroundWord::StartAround() {
  StopAround();
  move_ = StartRoutine(AroungMove());
}

// It ends a flight too.
void AroundWord::StopAround() {
  move_.Stop();
  flying_ = false;
  object->SetLocalRotation(kNoRotation);
}

Routine AroundWord::AroungMove() {
  const float speed = motion_.Speed + RandomFloat(-kSpeedSpread, kSpeedSpread);
  for (;;) {
    co_await NextFrame();
    const float step = speed * Now().delta;
    const Vec3 way = PointS[PointIndex] - object->LocalPosition();
    // A corner within one step is taken exactly. That avoids overshooting it, and also normalizing
    // a way of length zero.
    if (glm::length(way) <= step) {
      object->SetLocalPosition(PointS[PointIndex]);
      PointIndex = (PointIndex + 1) % PointS.size();
    } else {
      Shift(object, glm::normalize(way) * step);
    }

    WordScal += motion_.WordScalSpeed * Now().delta / 100;
    if (WordScal >= 1) {
      WordScal = 0;
      // Swapping the ends while the share falls back to 0 keeps the scale unbroken: a pulse that
      // reached 1 goes on from 1 towards 0.8.
      std::swap(motion_.Scal.x, motion_.Scal.y);
    }
    object->SetLocalScale(Lerp(motion_.Scal.x, motion_.Scal.y, WordScal));
  }
}

void AroundWord::OnPressed(PointerEvent&) {
  StopAround();
  object->SetLocalScale(motion_.HeldScal);
  RecordPos = object->LocalPosition();
}

void AroundWord::Refuse() {
  object->SetLocalPosition(RecordPos);
  StartAround();
}

void AroundWord::Settle() {
  StopAround();
  CanDrag = false;
  Reach->SetActive(false);
  object->SetLocalScale(kRestScale);
  object->SetLocalPosition(ResoultTarget->LocalPosition());
  SetEffectShow(true);
}

}  // namespace nimbra
