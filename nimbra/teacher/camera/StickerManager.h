#pragma once

#include <string>
#include <vector>

#include "nimbra/framework/XSingleton.h"

namespace engine {
class Camera;
}

namespace nimbra {

class Sticker;

// The stickers on the child's face, each made from "Prefabs/Sticker/" + name at its first use.
// `S()` is always safe to call: without a camera view nothing is shown.
class StickerManager final : public XSingleton<StickerManager> {
 public:
  static constexpr float kUntilHidden = 9999;

  StickerManager() { NotDestroy = false; }
  static StickerManager* Current() { return TryGet(); }
  void Describe(Fields& fields) override;

  Ref<Camera> StickerCamera;

  void ShowSticker(const std::string& name, float displayTime = kUntilHidden);
  void HideSticker(const std::string& name);
  void HideAll();
  Sticker* GetSticker(const std::string& name) const;
  void CheckStickerDisplay();  // lets the face detection rest when none is showing
  void ChangeToPauseDepth(bool isPause);

  void ShowWaitingRecord() { ShowSticker("Micphone"); }
  void HideWaitingRecord() { HideSticker("Micphone"); }
  void ShowWaitingRecord3D() { ShowSticker("Micphone3D"); }
  void HideWaitingRecord3D() { HideSticker("Micphone3D"); }
  void ShowGarland() { ShowSticker("DressGarland", 3); }
  void ShowRedNose() { ShowSticker("RedNose", 3); }
  void ShowZibboGlass() { ShowSticker("ZibboGlass", 3); }
  void ShowZibboHat() { ShowSticker("ZibboHat", 3); }

  // Moments at which lessons offer a sticker. None is given at present.
  void TryShowPositiveSticker();
  void TryShowNegativeSticker() { TryShowPositiveSticker(); }
  void ShowPositiveFeedbackSticker(bool /*hideAll*/ = true) {}
  void ShowNegativeFeedbackSticker(bool /*hideAll*/ = true) {}
  void ShowSuperTalk(float /*time*/) {}
  void ShowDoctor(float /*time*/) {}
  void ShowCrown() {}

 private:
  Sticker* MakeSticker(const std::string& name);

  Refs<Sticker> stickerList_;
};

}  // namespace nimbra
