#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/lesson/parts/WordPicture.h"

namespace engine {
class CanvasGroup;
}

namespace nimbra {

class BrushStrokes;

// A word's line drawing, whose colours fade in, or are painted if its screen has strokes for them.
// Screens use it as the part `LessonModule.Parts.ColouringPicture`.
class ColouringPicture final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<WordPicture> LineImage, CartoonImage;

  // The drawing alone, of a lesson's word or of a record.
  void Show(const auto& word) {
    LineImage->ShowStill(word);
    CartoonImage->ShowStill(word);
    SetMask(0);
  }
  void Clear();

  void SetMask(float share);  // of its colours
  float Mask() const { return share_; }
  Routine ColourIn(float seconds);
  void Wake();  // its word moves, if it is a lesson's and can

 private:
  Ref<CanvasGroup> Colours;
  Ref<BrushStrokes> Strokes;
  Decoration<SceneObject> Glints;
  float share_ = 0;
};

}  // namespace nimbra
