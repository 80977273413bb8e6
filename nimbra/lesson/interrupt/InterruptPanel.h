#pragma once

#include <memory>

#include "nimbra/framework/UIPanel.h"

namespace engine {
class Button;
class Image;
struct Sprite;
}  // namespace engine

namespace nimbra {

// Shows why the lesson has stopped, and lets the child switch that check off for the day.
class InterruptPanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  Ref<Button> QuitButton;
  Ref<Image> Icon;

  void ShowQuitBtn();
  void SetIcon(std::shared_ptr<Sprite> sprite);  // null: none
  void OnQuitClick();

 private:
  void OnOpen() override;
};

}  // namespace nimbra
