#pragma once

#include "nimbra/Engine.h"
#include "nimbra/lesson/show/Learnt.h"

namespace engine {
class Image;
class RawImage;
class Text;
}  // namespace engine

namespace nimbra {

// A white card with the picture of a word or a page. Screens use it as the part
// `LessonModule.Parts.LearntCard`.
class LearntCard final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<Image> Paper;
  Ref<RawImage> Picture;
  Ref<SceneObject> Frame;  // rounds the picture, on paper
  Ref<Text> Word;

  bool Show(const Learnt& learnt);  // false if its picture can't be read
  void LeavePaper();                // the picture alone remains, and the card is as large as it

 private:
  Vec2 picture_{0};
};

}  // namespace nimbra
