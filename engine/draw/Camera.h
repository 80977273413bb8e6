#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/core/Component.h"
#include "engine/draw/View.h"

namespace engine {

class RenderTexture;
struct FieldContext;

// A set of layers. In a screen's file: "Teacher; Sticker", "all", or "" for none.
struct LayerMask {
  uint32_t bits = ~0u;

  static LayerMask Only(int layer) { return {layer >= 0 && layer < 32 ? 1u << layer : 0}; }
  bool Has(int layer) const { return bits & Only(layer).bits; }
};
void ReadField(LayerMask& value, std::string_view text, const FieldContext&);

// Looks along its object's z axis. It draws the solids and graphics of its layers that are on no
// canvas, then the canvases that name it.
class Camera final : public Component {
 public:
  void Describe(Fields& fields) override;

  bool orthographic = true;
  float height = 10;       // orthographic: the world units from bottom to top
  float fieldOfView = 60;  // else: the degrees from bottom to top
  float narrowestAspect =
      0;                   // a narrower viewport sees more above and below, not less at the sides
  float nearPlane = 0.1f;  // planes that lie close together need only half the memory for depth
  float farPlane = 1000;

  float depth = 0;            // a camera of greater depth draws later, over the others
  Vec4 viewport{0, 0, 1, 1};  // left, bottom, width, height in shares; cut off at the edges
  LayerMask layers;
  Color background = kTransparent;  // laid over what the cameras before it drew
  float oversampling = 2;  // smooths the edges of solids; memory and time grow with its square
  std::shared_ptr<RenderTexture> target;  // null: the screen

  Rect PixelRect() const;
  float Aspect() const;
  View GetView() const;  // converts points and makes rays

 private:
  Mat4 Projection() const;
};

}  // namespace engine
