#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/draw/Mesh.h"

namespace engine {

// Effects on all of one graphic.
struct Material {
  Blend blend = Blend::Normal;  // for the parts of its mesh that ask for no other
  Vec2 uvOffset{0};             // shifts the texture, which then repeats

  // A round hole with a soft edge, in the object's own space; none while the radius is 0.
  Vec2 holeCenter{0};
  float holeRadius = 0;
  float holeSoftness = 20;

  // Stretched over the object's rectangle: where it is transparent, the graphic is dimmed.
  std::shared_ptr<Texture> highlight;
  float dimming = 0.5f;
};

// Anything flat that is drawn. Below a canvas it is drawn in sibling order, after its parent.
// Elsewhere it stands in the 3D scene, in world units, for the cameras that take its layer.
class Graphic : public Component {
 public:
  void Describe(Fields& fields) override;

  Color color;
  Color tint;           // multiplies the finished mesh: how a button shows that it is pressed
  bool raycast = true;  // takes presses, however transparent it is
  Material material;

  void SetAlpha(float alpha) { color.a = alpha; }

  // Adds what is seen to an empty mesh, with `color` applied. Called for each frame that is drawn
  // and for no other, so nothing needs to be marked as changed, and no behaviour belongs here.
  virtual void BuildMesh(Mesh& mesh) = 0;
  // Whether a press at that point of the object's own space hits it: by default, its rectangle.
  virtual bool Covers(Vec2 point) const;

 protected:
  // The greatest rectangle of that shape within the object's, around its pivot.
  Rect RectShapedLike(Vec2 size) const;
};

// Changes the mesh of the graphics on its object, in the order of the components.
class MeshModifier : public Component {
 public:
  virtual void Modify(Mesh& mesh) = 0;
};

}  // namespace engine
