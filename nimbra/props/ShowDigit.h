#pragma once

#include <optional>
#include <string>

#include "nimbra/Engine.h"

namespace nimbra {

// One place of a drawn number, whose children are named "0" to "9". Without a digit it is blank.
inline void ShowDigit(SceneObject& place, std::optional<int> digit) {
  for (SceneObject* figure : place.Children())
    figure->SetActive(digit && figure->name == std::to_string(*digit));
}

}  // namespace nimbra
