#pragma once

#include <string>
#include <typeinfo>

namespace engine {

// A class's name as it is written, without its namespaces: "LessonPanel".
std::string TypeName(const std::type_info& type);

template <class T>
std::string TypeName() {
  return TypeName(typeid(T));
}

}  // namespace engine
