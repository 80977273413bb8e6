#pragma once

#include <memory>
#include <span>

#include "engine/draw/gl/Gpu.h"
#include "engine/model/ModelMesh.h"

namespace engine {

struct Lighting;
struct SolidPass;

// The GL side of meshes: one for each context.
class MeshPainter {
 public:
  MeshPainter();

  void Begin(const SolidPass& pass, const Lighting& lighting);
  // `points` stand for the part's own, and are in the world.
  void Paint(Gpu& gpu, const std::shared_ptr<const MeshPart>& part,
             std::span<const MeshPart::Point> points, bool mirrored, Vec2 uvOffset);

 private:
  GlProgram plain_;     // opaque and without a picture: what software draws fastest
  GlProgram textured_;  // all others
};

}  // namespace engine
