#pragma once

#include "nimbra/challenge/windows/ChoiceWindow.h"

namespace nimbra {

// The options are pages of a book, each of which the child may look at more closely.
class UIReadPickIt final : public ChoiceWindow {
 public:
  UIReadPickIt() : ChoiceWindow({.settle = 0.2f, .eagerButton = true, .mostScale = 1.3f}) {}

  void ShowResult(std::optional<int> selected) override;

 private:
  void OnOpen() override;
  void OnRowsDealt() override;
  void Zoom(std::optional<int> option);  // none: all in their normal size

  Vec2 normalSize{0};
};

}  // namespace nimbra
