/*
 * Shows the hand by activating its object and playing one clip; a single showing hides the object
 * when the clip completes, while a looping one stays until StopLead.
 */
#include "nimbra/props/PointingHand.h"

#include "engine/motion/SkeletonView.h"
#include "engine/screen/Screen.h"

namespace nimbra {

PointingHand* PointingHand::Make(SceneObject* item) {
  return &*Instantiate("Props/PointingHand", item)->Get<PointingHand>();
}

Completion PointingHand::ShowLead(bool loop) {
  object->SetActive(true);
  const Completion shown = object->GetOrAdd<SkeletonView>()->Play("show", loop);
  if (!loop) shown.Then(this, [this] { StopLead(); });
  return shown;
}

void PointingHand::StopLead() { object->SetActive(false); }

}  // namespace nimbra
