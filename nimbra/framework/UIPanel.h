#pragma once

#include <string_view>

#include "engine/core/CreatedLast.h"
#include "nimbra/Engine.h"

namespace nimbra {

// The component at the top of a screen "UI/" + its class name, which `UIManager` opens and closes.
// Its life: `OnCreate` once all of its screen exists, `OnOpen`, `OnUpdate` in each frame,
// `OnClose`.
class UIPanel : public CreatedLast {
 public:
  void Close();

  template <class T>
  Found<T> FindChild(std::string_view name) const {
    const auto child = object->Find(name);
    return child ? child->Get<T>() : nullptr;
  }

 protected:
  virtual void OnOpen() {}     // not when an open panel is asked for again
  virtual void OnClose() {}    // just before it is destroyed
  void OnUpdate() override {}  // also while it is open but hidden

 private:
  friend class UIManager;
  bool closing_ = false;
};

}  // namespace nimbra
