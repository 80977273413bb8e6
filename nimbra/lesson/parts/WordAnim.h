#pragma once

#include <optional>
#include <string>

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

  Ref<Text> WordText;
  Ref<Image> WordBG;
  Ref<CanvasGroup> Group;  // of both

  void SetText(const std::string& text);
  void SetText1(const std::string& text);  // one that may wrap, and shrink to fit its label

  void SetAlpha(float a);
  void ShowWord();        // the plate grows out of nothing
  void HideWord();        // fades out
  void TweenWordColor();  // darkens from grey to black

  void SetWordColor(int index, int length) override;
  void ResetWordColor() override;

 private:
  std::string word_;
  std::optional<Vec3> plateScale_;  // its own, which it has not while it grows
};

}  // namespace nimbra
