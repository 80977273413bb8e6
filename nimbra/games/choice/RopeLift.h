#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// A rope, with somebody on a seat at its end, who is pulled up a step for each picture that the
// child finds.
class RopeLift final : public Component {
 public:
  void Describe(Fields& fields) override;
  void Pull(float share);  // of the whole way

  Decoration<SkeletonView> Passenger;
  float Way = 0;  // by which the rope gets shorter in all

 private:
  void OnCreate() override;

  float length_ = 0;  // at the start
};

}  // namespace nimbra
