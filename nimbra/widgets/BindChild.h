#pragma once

#include <string_view>
#include <type_traits>

#include "nimbra/framework/Extends.h"

namespace nimbra {

// Points a field at the first object of that name at or below `top`, or at that object's component
// of the field's type. Without one the field stays empty.
template <class T>
void BindChild(SceneObject* top, Ref<T>& field, std::string_view name) {
  if constexpr (std::is_same_v<T, SceneObject>) {
    field = top->Find(name);
  } else {
    field = FindChild<T>(top, name);
  }
}

}  // namespace nimbra
