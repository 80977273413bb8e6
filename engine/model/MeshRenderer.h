#pragma once

#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/draw/Solid.h"
#include "engine/model/ModelMesh.h"

namespace engine {

// Shows a mesh, bent by its shapes and then by its joints.
class MeshRenderer final : public Solid {
 public:
  void Describe(Fields& fields) override;

  std::shared_ptr<const ModelMesh> mesh;
  Refs<SceneObject> joints;       // of its skin; without them it follows its own object
  std::map<int, Vec2> uvOffsets;  // by part: shifts its picture

  // Weights run from 0 to 100. An index that names no shape reads as 0 and takes nothing.
  int ShapeCount() const { return mesh ? static_cast<int>(mesh->shapeNames.size()) : 0; }
  int ShapeIndex(std::string_view name) const;  // -1 when there is none
  float ShapeWeight(int shape) const;
  void SetShapeWeight(int shape, float weight);

  // The points of one of its parts as they are now, in the world.
  std::vector<MeshPart::Point> PosedPoints(const MeshPart& part) const;

  void Draw(const SolidPass& pass) override;

 private:
  std::vector<float> weights_;  // empty until one is set
};

}  // namespace engine
