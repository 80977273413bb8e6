#pragma once

#include <functional>

#include "engine/core/Stage.h"

namespace nimbra {

// Calls `fit` now, and again whenever the screen has changed its shape, for as long as the owner
// lives. The canvases have their new size by then.
inline void FitToScreen(const engine::Object* owner, const std::function<void()>& fit) {
  fit();
  engine::Stage::Current().screenResized.Add(owner, fit);
}

}  // namespace nimbra
