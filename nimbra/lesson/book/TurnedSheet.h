#pragma once

#include "engine/core/Fields.h"
#include "engine/draw/Graphic.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Draws its graphic in perspective, as a part of a sheet that turns about its left edge: the edge
// that comes towards the child looks larger. The screen itself has no depth.
class TurnedSheet final : public MeshModifier {
 public:
  static void Apply(SceneObject* sheet);  // to all that is drawn below it

  void Describe(Fields& fields) override { fields("Sheet", Sheet); }

  Ref<SceneObject> Sheet;

  void Modify(Mesh& mesh) override;
};

}  // namespace nimbra
