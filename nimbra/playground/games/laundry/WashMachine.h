#pragma once

#include <memory>

#include "nimbra/course/Answers.h"
#include "nimbra/props/TouchItem.h"

namespace engine {
class CanvasGroup;
class Image;
class RawImage;
class SkeletonView;
class Texture;
}  // namespace engine

namespace nimbra {

// It spins at each tap, and fast if the pointer on its bar stood in the middle.
class WashMachine final : public TouchItem, public AsksChild {
 public:
  void Describe(Fields& fields) override;

  Ref<SkeletonView> xiyijiSpine;

  Routine WashingClothes(Callback<> speakRangWord);  // until the wash is done
  // Shows a picture in its window for a moment; `speak` comes when it is clear.
  void ShakeColor(std::shared_ptr<Texture> picture, Callback<> speak);

  void ListAnswers(Answers& answers) const override;

 private:
  void OnPressed(PointerEvent&) override { CanDrag = false; }
  bool InGoodZone() const;
  Routine WaitForTap();
  Routine Blink();
  Routine Spin(const char* animation);
  Routine ShowPicture(Callback<> speak);

  Ref<CanvasGroup> Progress;
  Ref<Image> Pointer;
  Ref<SkeletonView> PointLeader;
  Ref<RawImage> XiYiJiTexture;
  float swung_ = 0;  // seconds that the pointer has moved
  float thePro = 0;  // where it stands, 0..1
};

}  // namespace nimbra
