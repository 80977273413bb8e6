/*
 * Starts a looping skeleton animation when the state differs from the last update's.
 */
#include "nimbra/widgets/decorations/SpineClipSetter.h"

#include "engine/core/Fields.h"

namespace nimbra {

void SpineClipSetter::Describe(Fields& fields) {
  fields.Choice("AnState", AnState, {"Idle", "ShowStar", "Hide"});
}

void SpineClipSetter::OnUpdate() {
  // On the first update `last` is empty, so the state is compared with itself and nothing plays.
  if (std::exchange(last, AnState).value_or(AnState) == AnState || !Graphic) return;
  const char* animation = AnState == State::Idle ? "dj" : AnState == State::ShowStar ? "cx" : "dj2";
  Graphic->Play(animation, /*loop=*/true);
}

}  // namespace nimbra
