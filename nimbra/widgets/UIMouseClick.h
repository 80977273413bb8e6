#pragma once

#include <any>
#include <optional>

#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace nimbra {

// A press and its release within a second are a click, also on a button that is locked.
class UIMouseClick : public Component, public PressHandler {
 public:
  void Describe(Fields& fields) override;

  bool CheckMove = false;  // no click while the pointer moves
  Callback<const std::any&> OnClick;
  std::any userState;

 private:
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent& event) override;

  std::optional<double> pressTime_;
};

// Gives an element its one click handler, in place of any that it had:
// `OnMouseClick(Exit, {this, [this] { Close(); }});`
// An element that its screen lacks is logged, and gives null.
UIMouseClick* OnMouseClick(Component* element, Callback<> callBack);
UIMouseClick* OnMouseClick(Component* element, Callback<const std::any&> callBack,
                           std::any userState = {});

}  // namespace nimbra
