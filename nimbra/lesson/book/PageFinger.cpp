/*
 * Blinks a pointing finger by showing its two pictures in turn.
 */
#include "nimbra/lesson/book/PageFinger.h"

#include "engine/core/Fields.h"

namespace nimbra {

void PageFinger::Describe(Fields& fields) { fields("Fingers", Fingers); }

void PageFinger::Blink(int frames) {
  // Otherwise an earlier blinking could still hide the finger.
  StopAllRoutines();
  object->SetActive(true);
  StartRoutine(Blinking(frames));
}

Routine PageFinger::Blinking(int frames) {
  // Counting up from 0 does not meet kForever.
  for (int n = 0; n != frames; ++n) {
    Fingers[n % 2]->SetActive(false);
    Fingers[(n + 1) % 2]->SetActive(true);
    co_await Seconds(kFrameSeconds);
  }
  Hide();
}

}  // namespace nimbra
