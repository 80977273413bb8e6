#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/ui/Control.h"
#include "engine/ui/Text.h"

namespace engine {

// One of several texts. A click opens their list over everything else on the canvas; a choice, or a
// click beside the list, closes it.
class Dropdown : public Control {
 public:
  Dropdown();
  void Describe(Fields& fields) override;

  Ref<Text> caption;
  // Hidden, and copied to be shown, no higher than its rows need. The first `Toggle` in it, which
  // has a text and lies in a layout, is the row; each copy is named like its option.
  // An empty option keeps the row's own text.
  Ref<SceneObject> list;
  Event<int> onValueChanged;  // by a choice or by `SetValue`

  const std::vector<std::string>& Options() const { return options_; }
  void SetOptions(std::vector<std::string> options);  // the first is chosen, without an event
  int Value() const { return value_; }
  void SetValue(int index);        // out of range: the nearest
  std::string ChosenText() const;  // empty without options

  SceneObject* OpenList() const;  // null while it is closed

 private:
  void OnCreate() override { ShowCaption(); }
  void OnDisable() override;
  void OnPointerClick(PointerEvent&) override;
  SceneObject* MakeCover();
  void FillRows(SceneObject& copy);
  void Close();
  void ShowCaption();

  std::vector<std::string> options_;
  int value_ = 0;
  Ref<SceneObject> cover_;
};

}  // namespace engine
