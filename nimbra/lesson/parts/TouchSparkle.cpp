/*
 * Makes its object pressable, through a transparent image if it has no graphic yet, and plays the
 * effect at the pressed point in the object's own coordinates.
 */
#include "nimbra/lesson/parts/TouchSparkle.h"

#include "engine/draw/Image.h"
#include "nimbra/effects/EffectManager.h"

namespace nimbra {

void TouchSparkle::OnCreate() {
  // Only a graphic can be pressed.
  if (!object->Get<Graphic>()) object->Add<Image>()->SetAlpha(0);
  object->Get<Graphic>()->raycast = true;
}

void TouchSparkle::OnPointerDown(PointerEvent& event) {
  if (const std::optional<Vec2> point = event.LocalPoint(*object))
    EffectManager::S().PlayEffect("FX_sahua", object, Vec3(*point, 0));
}

}  // namespace nimbra
