#pragma once

#include <array>

#include "nimbra/framework/UIPanel.h"

namespace engine {
class Text;
}

namespace nimbra {

// A hint that blinks until the lesson is set up.
class SpaceSceneInitPanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  Ref<Text> DownloadText;
  std::array<Color, 2> FontColorS;

 private:
  void OnOpen() override { StartRoutine(Blink()); }
  void OnUpdate() override;
  Routine Blink();
};

}  // namespace nimbra
