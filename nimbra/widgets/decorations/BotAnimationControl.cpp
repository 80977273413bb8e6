/*
 * Plays an animator's opening or closing by firing one of two triggers.
 */
#include "nimbra/widgets/decorations/BotAnimationControl.h"

#include "engine/core/Fields.h"

namespace nimbra {

void BotAnimationControl::Describe(Fields& fields) {
  fields("anim", Optional(anim));
  fields.Operation("Open", [this] { Open(); }).Operation("Close", [this] { Close(); });
}

void BotAnimationControl::OnStart() {
  if (!anim) anim = object->Get<Animator>();
}

void BotAnimationControl::SetOnly(const char* trigger) {
  // Both are cleared first, so that an earlier trigger still waiting can't fire after the new one.
  anim->ResetTrigger("Open");
  anim->ResetTrigger("Close");
  anim->SetTrigger(trigger);
}

}  // namespace nimbra
