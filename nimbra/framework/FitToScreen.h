#pragma once

#include <functional>

#include "engine/core/Ref.h"
#include "engine/core/Stage.h"

namespace engine {
class SceneObject;
}

namespace nimbra {

// Calls `fit` now, and again whenever the screen has changed its shape, for as long as the owner
// lives. The canvases have their new size by then.
inline void FitToScreen(const engine::Object* owner, const std::function<void()>& fit) {
  fit();
  engine::Stage::Current().screenResized.Add(owner, fit);
}

// For a `fit` that starts from what these things are like: what it did to their place, size and
// scale is taken back before it is called again. Where they have moved since, they stay.
void FitToScreen(const engine::Object* owner, const engine::Refs<engine::SceneObject>& things,
                 const std::function<void()>& fit);

// What was drawn for three quarters of a pad's width is scaled by this on a screen of any shape,
// but by no more than `most`. Upright it keeps its size: there the canvas is as wide as a pad's.
float ScaleFromPad(float most);

// From now on a thing goes where the other, which has the same parent, goes with the screen.
void GoWith(engine::SceneObject& thing, const engine::SceneObject& other);
// The same, right at its place.
void StandAt(engine::SceneObject& thing, const engine::SceneObject& place);

}  // namespace nimbra
