#pragma once

#include <string>

#include "nimbra/lesson/parts/ISpellAlphabet.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace nimbra {

class Sketch;

// A word on a white card, with a bar that shows how far the teacher has read it. The card shrinks
// away for the word's picture. Screens use it as the part `LessonModule.Parts.CardAnim`.
class CardAnim : public ISpellAlphabet {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> CartoonImage;
  Ref<SceneObject> TextPostion;  // the word's place below the picture
  Ref<SceneObject> BgMask;       // the white card; its `SizeFitter` fits it to the word
  Ref<Text> WordText;
  Ref<Image> ReadProgress;  // its pivot is its left end
  Ref<Sketch> Drawing;      // grows with the letters that are spoken; there need be none

  void SetText(const std::string& word);
  void SetTextVisible(bool visible) { BgMask->SetActive(visible); }
  void ShowText();
  void ShowImage();  // takes 1 s

  void ShowProgress();
  void TweenProgress(float clipLength);
  void SetProgressZero();

  void SetWordColor(int index, int length) override;
  void ResetWordColor() override;

 private:
  Routine RevealPicture();
  void FitCardToWord(bool fit);

  std::string word_;
  RoutineHandle reveal_;
};

}  // namespace nimbra
