#pragma once

#include "engine/ui/Text.h"
#include "nimbra/Engine.h"

namespace nimbra {

// The count-down before a game: a second for each number, and then nothing.
inline Routine ThreeTwoOne(Ref<Text> label) {
  for (const char* number : {"3", "2", "1"}) {
    label->SetText(number);
    co_await Over(0.8f, [label](float share) {
      label->SetAlpha(share);
      label->object->SetLocalScale(2 - share);
    });
    co_await Seconds(0.2f);
  }
  label->SetAlpha(0);
}

}  // namespace nimbra
