#pragma once

#include <string>

#include "nimbra/Engine.h"

namespace engine {
class Body2D;
class Graphic;
class SkeletonView;
class Text;
}  // namespace engine

namespace nimbra {

// A word in a bubble. It is a body: it is blown out, slows down, grows, drifts and bounces.
class Bubble final : public Component {
 public:
  void Describe(Fields& fields) override;

  Callback<Bubble*> Ontouch;  // answers one press
  Ref<SceneObject> topRoot;   // its label, seen from `Active` on

  // Launches it, in world units a second. When it stalls it makes for `centre`.
  void SetWord(const std::string& word, Vec2 velocity, const SceneObject& centre);
  const std::string& Word() const;
  void Active(bool sound);

  void Break();  // without a flight, and it is gone
  // A star or a cross flies out of it to that place. Then it is gone.
  void Break(bool correct, const SceneObject& endRect, Callback<> landed);

 private:
  void FitLabel();
  void Pop();
  Routine Growth(float size);
  Routine Randg(Ref<const SceneObject> centre);
  Routine ImageEffectDeal(Ref<SceneObject> image, Vec3 end, Callback<> landed);

  Ref<SceneObject> root;  // holds the label, and shrinks for a long word
  Ref<SkeletonView> graphic;
  Ref<Text> text;
  Ref<Graphic> line;      // below a single letter
  Ref<SceneObject> sign;  // to listen, until the label comes
  Ref<Body2D> rigidbody2d;
  Ref<SceneObject> starEffect, ErrorEffect;            // what flies
  Ref<SceneObject> effectActived, effectActivedSound;  // as the label comes
  Color BigColor, SmallColor;
  float speed = 400;  // of what flies
};

}  // namespace nimbra
