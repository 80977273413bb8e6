#pragma once

#include "nimbra/props/DragObjectBase.h"

namespace nimbra {

// A word that is dragged by its own text.
class DragWord final : public DragObjectBase {};

}  // namespace nimbra
