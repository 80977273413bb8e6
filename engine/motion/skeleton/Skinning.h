#pragma once

#include <memory>

#include "engine/draw/Mesh.h"
#include "engine/motion/skeleton/Pose.h"

namespace engine {

// Adds the triangles of all that a pose shows, from back to front.
void AddSkin(Mesh& mesh, const Pose& pose, const std::shared_ptr<Texture>& picture,
             const Affine& placement, Color tint);

}  // namespace engine
