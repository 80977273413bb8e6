#include "engine/ui/layout/SizeFitter.h"

#include "engine/core/Fields.h"
#include "engine/ui/layout/Measurable.h"

namespace engine {
namespace {

// The size of a stretched object is a sum, which rounds: so little is no reason for another round.
constexpr float kNegligible = 0.01f;

void Resize(SceneObject& object, int axis, float length) {
  Vec2 growth(0);
  growth[axis] = length - object.Size()[axis];
  if (std::abs(growth[axis]) > kNegligible) object.SetSizeDelta(object.SizeDelta() + growth);
}

}  // namespace

void SizeFitter::Describe(Fields& fields) { fields("width", width)("height", height); }

void SizeFitter::OnLayout() {
  // The width first: the height of a text or a grid follows from it.
  if (width) Resize(*object, 0, PreferredSizeOf(*object).x);
  if (height) Resize(*object, 1, PreferredSizeOf(*object).y);
}

}  // namespace engine
