#pragma once

#include <memory>

#include "engine/draw/Graphic.h"
#include "engine/draw/Texture.h"

namespace engine {

// Shows a texture in its rectangle, or plain colour without one.
class RawImage : public Graphic {
 public:
  void Describe(Fields& fields) override;

  std::shared_ptr<Texture> texture;
  Vec4 uvRect{0, 0, 1, 1};  // left, top, width, height; a negative width mirrors
  bool preserveAspect = false;

  void BuildMesh(Mesh& mesh) override;

 private:
  Vec2 NativeSize() const;
};

}  // namespace engine
