#pragma once

#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/course/Answers.h"

namespace engine {
class Image;
class SkeletonView;
}  // namespace engine

namespace nimbra {

class PointingHand;

// The sun, and the clouds that come to sit before it until they are tapped. Its children are the
// kinds of cloud.
class Drying final : public Component, public AsksChild {
 public:
  void Describe(Fields& fields) override;

  // Until the sun has dried that many pieces; `dryOne` hears the number of each.
  Routine CloudMove(int pieces, Callback<int> dryOne);

  void ListAnswers(Answers& answers) const override;

 private:
  void AddCloud();
  bool MoveClouds();  // true if one covers the sun
  void Shine(bool covered);

  Ref<SkeletonView> sunSpine;
  Ref<Image> sunLightImage;
  Ref<SceneObject> LeftFrom;
  Decoration<PointingHand> Hand;  // points at what covers the sun
  float OneCloud = 5;             // seconds from one to the next

  Refs<SceneObject> allClouds, useClouds;
};

}  // namespace nimbra
