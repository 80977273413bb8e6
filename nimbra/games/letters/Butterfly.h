#pragma once

#include <array>
#include <string>

#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
}  // namespace engine

namespace nimbra {

// What a caterpillar becomes. It is seen from `Hatch` until it has flown off to the left.
class Butterfly final : public Component {
 public:
  enum Kind { Red, Blue };

  void Describe(Fields& fields) override;

  void Hatch(Kind kind);
  Completion SayGoodbye();
  Routine FlyAway();

 private:
  std::string Named(const std::string& move) const {
    return move + (kind_ == Red ? "Red" : "Blue");
  }

  Ref<SkeletonView> ButterflySpine;         // a child
  RefArray<SceneObject, 2> EffectXingxing;  // its stars, by kind
  Ref<SceneObject> ButterflyOutPos;         // a sibling
  float ButterflySpeed = 100;

  Kind kind_ = Red;
};

}  // namespace nimbra
