/*
 * Counts at once but prints the number halfway through a short swing of the scale.
 */
#include "nimbra/games/arcade/BubbleCounter.h"

#include "engine/core/Fields.h"
#include "engine/io/Format.h"
#include "engine/ui/Text.h"

namespace nimbra {

void BubbleCounter::Describe(Fields& fields) { fields("Label", Label)("_toScale", _toScale); }

void BubbleCounter::Add() {
  ++count_;
  object->SetActive(true);
  // Two quick pops may take the label from x1 straight to x3.
  shake_.Stop();
  shake_ = StartRoutine(ShakeScale());
}

Routine BubbleCounter::ShakeScale() {
  co_await Over(0.1f, [this](float share) { object->SetLocalScale(Lerp(1.0f, _toScale, share)); });
  Label->SetText(Format("x{0}", count_));
  co_await Over(0.1f, [this](float share) { object->SetLocalScale(Lerp(_toScale, 1.0f, share)); });
}

}  // namespace nimbra
