#pragma once

#include <memory>
#include <span>

#include "engine/draw/Mesh.h"
#include "engine/motion/skeleton/Pose.h"

namespace engine {

// Adds the triangles of all that a pose shows, but for what hangs on the bones `without`, from back
// to front. What hangs on the `undyed` ones takes only the tint's alpha.
void AddSkin(Mesh& mesh, const Pose& pose, const std::shared_ptr<Texture>& picture,
             const Affine& placement, Color tint, std::span<const int> without = {},
             std::span<const int> undyed = {});

}  // namespace engine
