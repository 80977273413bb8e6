#pragma once

#include <optional>
#include <string>

#include "engine/motion/SkeletonView.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Loops the animation of a state on its object's skeleton whenever the state changes. The state of
// the first frame is taken as shown already.
class SpineClipSetter : public Component {
 public:
  enum class State { Idle, ShowStar, Hide };

  void Describe(Fields& fields) override;

  State AnState = State::Hide;

 private:
  void OnCreate() override { Graphic = object->Get<SkeletonView>(); }
  void OnUpdate() override;

  std::optional<State> last;
  Ref<SkeletonView> Graphic;
};

// What an editor of screens calls a state field.
struct SpineStateAttribute {
  std::string Label;
};

}  // namespace nimbra
