#pragma once

#include "nimbra/Engine.h"

namespace engine {
class Text;
}  // namespace engine

namespace nimbra {

// Counts popped bubbles. It is seen from the first one on.
class BubbleCounter final : public Component {
 public:
  void Describe(Fields& fields) override;

  void Add();
  int Count() const { return count_; }

 private:
  Routine ShakeScale();

  Ref<Text> Label;
  float _toScale = 0.4f;
  int count_ = 0;
  RoutineHandle shake_;
};

}  // namespace nimbra
