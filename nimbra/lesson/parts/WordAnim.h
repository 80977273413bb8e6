#pragma once

#include <optional>
#include <string>

#include "engine/core/Decoration.h"
#include "engine/core/Event.h"
#include "nimbra/lesson/parts/ISpellAlphabet.h"

namespace engine {
class CanvasGroup;
class Image;
class Text;
}  // namespace engine

namespace nimbra {

// A word on a plate that fits it. Screens use it as the part `LessonModule.Parts.WordAnim`.
class WordAnim : public ISpellAlphabet {
 public:
  void Describe(Fields& fields) override;

  Decoration<Text> WordText;
  Decoration<Image> WordBG;
  Decoration<CanvasGroup> Group;  // of both
  Ref<Text> Under;                // the same word, smaller, on the card below; none need lie there
  float Leap = 0.3f;              // of a lit letter, as a share of its size

  void SetText(const std::string& text);
  void SetText1(const std::string& text);  // one that may wrap, and shrink to fit its label

  void SetAlpha(float a);
  void ShowWord();        // the plate grows out of nothing, or out of that word
  void HideWord();        // fades out, or shrinks to the word below
  void TweenWordColor();  // darkens from grey to black

  void SetWordColor(int index, int length) override;
  void ResetWordColor() override;

  Event<int, int> onLit;  // the first letter and their number; 0 letters behind the word for none
  Event<> onHidden;

 private:
  float ShareUnder() const;  // the scale at which the plate's word is as large as the one below

  std::string word_;
  std::optional<Vec3> plateScale_;  // its own, which it has not while it grows
};

}  // namespace nimbra
