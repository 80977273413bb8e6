#pragma once

#include "nimbra/teacher/face/BlendShapeData.h"
#include "tools/clay/Clay.h"

namespace tools {

// The head without its hair, making the face that the weights ask for. Whatever they are, it has
// the same points in the same order.
Clay SculptFace(const Json& look, const nimbra::BlendShapeData& weights);

}  // namespace tools
