#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/SceneObject.h"
#include "engine/core/TypeName.h"

namespace engine {

// The components that a screen's file may name, each by its class name. A service of the stage;
// it starts with the engine's own.
class ComponentTypes {
 public:
  struct Type {
    std::unique_ptr<Component> (*make)();
    const std::type_info* info;
    bool inBundles = false;
  };

  ComponentTypes();

  template <class... Types>
  void Add() {
    (Add(typeid(Types), &SceneObject::MakeComponent<Types>), ...);
  }
  // Bundles are downloads, so their screens get only components that show, sound or move. One that
  // opens files or addresses, or steers the app, must not be among them.
  template <class... Types>
  void AllowInBundles() {
    ((types_.at(TypeName<Types>()).inBundles = true), ...);
  }

  const Type* Find(std::string_view name) const;

 private:
  void Add(const std::type_info& info, std::unique_ptr<Component> (*make)());

  std::map<std::string, Type, std::less<>> types_;
};

// One table in each folder of the engine, in its Components.cpp.
void AddDrawComponents(ComponentTypes& types);
void AddUiComponents(ComponentTypes& types);
void AddMotionComponents(ComponentTypes& types);
void AddModelComponents(ComponentTypes& types);
void AddMediaComponents(ComponentTypes& types);

}  // namespace engine
