#pragma once

#include "engine/draw/Dissolve.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Shows or hides a thing at once for the story and for fingers, while the eye sees it fade.
inline void ShowSoftly(SceneObject& thing, bool shown) {
  if (thing.IsActive() == shown) return;
  Dissolve(&thing);
  thing.SetActive(shown);
}

}  // namespace nimbra
