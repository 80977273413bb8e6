#pragma once

#include <memory>

#include "nimbra/Engine.h"

namespace engine {
class Image;
class RawImage;
class Text;
class Texture;
}  // namespace engine

namespace nimbra {

class LivelyPage;
class UISubtitleWithHand;

// One sheet of `TurnPageUI`. It turns about its left edge.
class PageView final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<RawImage> BookPageImage;
  Ref<UISubtitleWithHand> Subtitle;
  Ref<Text> PageText;
  Ref<SceneObject> Figures;  // lies over the picture; what is put into it goes with the page
  LivelyPage* Life() const;  // their place; null on a sheet whose figures answer nobody

  void Show(std::shared_ptr<Texture> picture, bool isCover);
  void PutAway();  // hidden, flat and empty
  bool IsCover() const { return PageShadow->IsActive(); }
  void SetAngle(float degrees);  // 0 lies on the right; from 90 on its back is seen
  void SetWiped(float share);    // from its right edge
  // Its figures stand still, and it is dimmed where that picture is transparent.
  void StandInLight(const std::shared_ptr<Texture>& light);
  void LiveOn();  // after that

 private:
  void LetFiguresMove(bool move);  // from their first pose
  void Light(const std::shared_ptr<Texture>& light, float dimming);

  Ref<Image> BookPageHideImage;    // masks the front
  Ref<SceneObject> PageGrayImage;  // the back
  Ref<SceneObject> PageShadow;     // the look of a cover
  Ref<SceneObject> PageShadow02;   // … and of a page
};

}  // namespace nimbra
