#pragma once

#include <string>

#include "engine/core/Decoration.h"
#include "nimbra/props/Drag_LV.h"

namespace engine {
class Image;
struct Sprite;
class Text;
}  // namespace engine

namespace nimbra {

// A tile with a word: a slot of the sentence, or a word of the bank that flies into one.
class FillWord final : public Drag_LV {
 public:
  FillWord() { Movable = false; }
  void Describe(Fields& fields) override;

  std::string ContentWord;
  Decoration<SceneObject> Leader;  // the hand on a word of the bank

  void SetContent(const std::string& word, float minWi, std::shared_ptr<Sprite> sprite = {});
  Routine MoveTo(Vec3 pos, float time, float scale);
  void Highlight(bool turnBig, float itemScale);

 private:
  Ref<Text> wordText;
  Ref<Image> colorBG;              // a slot has none
  Decoration<SceneObject> DownBg;  // shines under the slot that is next
};

}  // namespace nimbra
