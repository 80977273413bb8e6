#pragma once

#include <memory>

#include "nimbra/modules/vocabulary/session/WobblingCard.h"

namespace engine {
class Image;
class RawImage;
class Text;
class Texture;
}  // namespace engine

namespace nimbra {

class WordAnim;

// A word's card in the session's grid, made from "UI/VocabTeachingCard". It lies face down; its
// face reads right once the card has been turned half round about y.
class VocabTeachingCard : public WobblingCard {
 public:
  void Describe(Fields& fields) override;

  Ref<Text> WordText;
  Ref<RawImage> CardRawImage;
  Ref<Image> CardBG;  // its back
  Ref<SceneObject> LogoGO;
  Ref<nimbra::WordAnim> WordAnim;
  Ref<SceneObject> FinishMark;

  void Init(int index, Callback<int> clickAction, Callback<bool> dragAction);
  void TurnOver(std::shared_ptr<Texture> texture);
  void SetFinishMask();  // from now on it takes no touch
  bool IsFinished() const override { return FinishMark->IsActive(); }

  void OnPointerClick(PointerEvent& event) override;

 private:
  Pose RestingPose() const override { return {object->LocalEuler(), object->LocalScale()}; }
  void ShowFace(bool face);

  int index_ = 0;
  Callback<int> clickAction_;
};

}  // namespace nimbra
