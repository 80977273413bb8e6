/*
 * Hands the component's one setting to `fields` under its name.
 */
#include "engine/draw/Mask.h"

#include "engine/core/Fields.h"

namespace engine {

void Mask::Describe(Fields& fields) { fields("showGraphic", showGraphic); }

}  // namespace engine
