#pragma once

#include <string>

#include "engine/core/Math.h"
#include "nimbra/video/player/VideoPiece.h"

namespace engine {
class Text;
}

namespace nimbra {

// A word or a letter that the child drags onto its slot.
class ExerciseCard : public VideoPiece {
 public:
  void Describe(Fields& fields) override;

  int FillIndex = -1;  // the slot that has taken it

  const std::string& Written() const;
  void Deal(const std::string& text);  // where it is first dealt is its home
  void Reset();
  float DistanceTo(const SceneObject& slot) const;
  bool IsNear(const SceneObject& slot) const;
  void Fill(int index, const SceneObject& slot);

 private:
  void OnMoved(PointerEvent&) override;

  Ref<Text> Label;
  float restScale = 1.2f;
  Color placedColor{0, 0, 0, 1};
  std::optional<Vec3> oldPosition;
};

}  // namespace nimbra
