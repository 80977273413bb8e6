#pragma once

#include <memory>

#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "nimbra/framework/UIPanel.h"

namespace engine {
class CanvasGroup;
class Image;
class RawImage;
}  // namespace engine

namespace nimbra {

// A candy that has been won appears, and then flies into its counter.
class CandyPanel final : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  void ShowCandy(std::shared_ptr<Texture> bg, std::shared_ptr<Texture> candy,
                 std::shared_ptr<Sprite> icon);
  void UIAnim();   // it appears
  void UIAnim1();  // after two seconds it sets off, and then:
  void UIAnim2();  // it shrinks into the counter while the rest fades
  void FadeOut();

 private:
  void UIAnimUpdate(float value);
  void UIAnimUpdate2(float value);

  Ref<RawImage> _candyBG, _candy;
  Ref<Image> _candyIcon;
  Ref<CanvasGroup> _iconGroup;
  Ref<SceneObject> _iconFrom, _iconTo, _candyTo1, _candyTo2, _contentGO;
};

}  // namespace nimbra
