#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/ui/Control.h"
#include "engine/ui/Input.h"
#include "engine/ui/Text.h"

namespace engine {

// One line of text. A press begins the editing; Enter, Escape or a press elsewhere ends it.
class InputField : public Control {
 public:
  InputField();
  void Describe(Fields& fields) override;

  Ref<Text> label;         // fills its parent, a mask: it is shifted to keep the caret in view
  Ref<SceneObject> caret;  // a child of the label; may be left out
  Ref<SceneObject> placeholder;              // shown while there is no text; may be left out
  bool digitsOnly = false;                   // other characters can't be typed
  Event<const std::string&> onValueChanged;  // by the keys or by code
  Event<const std::string&> onEndEdit;

  const std::string& GetText() const { return text_; }
  void SetText(const std::string& text);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDisable() override;
  void OnPointerDown(PointerEvent& event) override;
  void Press(Key key);
  void Replace(int from, int to, const std::string& text);
  void MoveCaret(int index);
  void EndEditIfLeft();
  void EndEdit();
  void ShowText();

  std::string text_;
  int cursor_ = 0;  // in characters
  bool editing_ = false;
  double restingSince_ = 0;
};

}  // namespace engine
