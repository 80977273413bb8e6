#pragma once

#include "engine/draw/Graphic.h"
#include "nimbra/Engine.h"

namespace nimbra {

// While its object lies below the fold, what its graphic has to the right of the fold's y axis is
// cut away, with a smooth edge. A turned mask would do the same, and cost a screenful of memory.
class FoldCut final : public MeshModifier {
 public:
  Ref<SceneObject> Fold;

  void Modify(Mesh& mesh) override;
};

}  // namespace nimbra
