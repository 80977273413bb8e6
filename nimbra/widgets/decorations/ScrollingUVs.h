#pragma once

#include <string>

#include "engine/model/MeshRenderer.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Lets the picture on one part of its object's mesh run over it.
class ScrollingUVs : public Component {
 public:
  void Describe(Fields& fields) override;

  int materialIndex = 0;                 // the part
  Vec2 uvAnimationRate{0.5f, 0};         // pictures a second
  std::string textureName = "_MainTex";  // a part has no other picture: another name moves nothing

 private:
  void OnCreate() override;
  void OnLateUpdate() override;

  Vec2 uvOffset{0};
  Ref<MeshRenderer> _renderer;
};

}  // namespace nimbra
