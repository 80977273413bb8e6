#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// A row or column of tiles that scrolls without end: its object moves, with all that rides on it,
// and after each tile's length the foremost tile goes to the back. So lay out one tile more than
// the view needs, on the side from which they come.
class EndlessStrip final : public Component {
 public:
  void Describe(Fields& fields) override;

  Refs<SceneObject> Tiles;  // none: its children
  bool Vertical = false;
  float Pitch = 0;              // from tile to tile; 0: the first one's length
  float Speed = 0;              // units a second, to the right or upwards
  bool Repeats = false;         // its tiles, on a screen too long for them
  Event<SceneObject*> Wrapped;  // that tile has gone to the back

  void Advance(float distance);  // for an owner who keeps the time
  float SinceWrap() const { return scrolled_; }

 private:
  void OnStart() override;
  void OnUpdate() override { Advance(Speed * Now().delta); }

  float PitchOf(const SceneObject& tile) const;
  void Repeat();

  double scrolled_ = 0;  // since the last wrap
  float swallowed_ = 0;  // by rounding, in its parent's units
};

}  // namespace nimbra
