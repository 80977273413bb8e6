#pragma once

#include <string_view>

#include "nimbra/Engine.h"

namespace nimbra {

// The component at the top of a screen "UI/" + its class name, which `UIManager` opens and closes.
// Its life: `OnCreate`, `OnOpen`, `OnUpdate` in each frame, `OnClose`.
class UIPanel : public Component {
 public:
  void Close();

  template <class T>
  T* FindChild(std::string_view name) const {
    SceneObject* child = object->Find(name);
    return child ? child->Get<T>() : nullptr;
  }

 protected:
  virtual void OnOpen() {}   // not when an open panel is asked for again
  virtual void OnClose() {}  // just before it is destroyed

 private:
  friend class UIManager;
  bool closing_ = false;
};

}  // namespace nimbra
