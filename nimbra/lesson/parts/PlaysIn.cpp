#include "nimbra/lesson/parts/PlaysIn.h"

#include "engine/core/Fields.h"
#include "engine/draw/Sprite.h"

namespace nimbra {

void PlaysIn::Describe(Fields& fields) {
  fields("Place", Where.Picture)("Scene", Where.Scene)("Line", Where.Line)("Floor", Where.Floor);
  fields("OwnCheer", OwnCheer)("CheerAt", CheerAt);
}

}  // namespace nimbra
