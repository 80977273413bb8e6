#include "nimbra/widgets/UIMouseClick.h"

#include "engine/core/Fields.h"

namespace nimbra {
namespace {

constexpr double kLongestClick = 1 - 1e-6;  // thirty frames are a second, however they add up

}  // namespace

void UIMouseClick::Describe(Fields& fields) { fields("CheckMove", CheckMove); }

void UIMouseClick::OnPointerDown(PointerEvent&) { pressTime_ = Now().time; }

void UIMouseClick::OnPointerUp(PointerEvent& event) {
  const std::optional<double> pressed = std::exchange(pressTime_, {});
  if (!pressed || !IsLive() || event.interrupted || (CheckMove && event.IsMoving())) return;
  // A copy of the state: the handler may bind this element anew.
  if (Now().time - *pressed < kLongestClick) OnClick(std::any(userState));
}

UIMouseClick* OnMouseClick(Component* element, Callback<> callBack) {
  return OnMouseClick(element, {callBack.Owner(), [callBack](const std::any&) { callBack(); }});
}

UIMouseClick* OnMouseClick(Component* element, Callback<const std::any&> callBack,
                           std::any userState) {
  if (!element) {
    LogError("A click handler has no element");
    return nullptr;
  }
  UIMouseClick* click = element->object->GetOrAdd<UIMouseClick>();
  click->OnClick = std::move(callBack);
  click->userState = std::move(userState);
  return click;
}

}  // namespace nimbra
