#pragma once

#include "engine/draw/Graphic.h"
#include "nimbra/Engine.h"

namespace nimbra {

// What its object's skeleton shows grows smaller towards its own foot as it comes to the horizon,
// so that no head passes that before its feet do. Every part has to be one upright picture.
class Receding final : public MeshModifier {
 public:
  void Describe(Fields& fields) override;

  void Modify(Mesh& mesh) override;

 private:
  Ref<SceneObject> Horizon;
};

}  // namespace nimbra
