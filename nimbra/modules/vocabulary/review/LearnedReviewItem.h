#pragma once

#include "nimbra/props/TouchItem.h"

namespace engine {
class Image;
}

namespace nimbra {

// What a picture and a word have in common when a line is to connect them. The card stays where it
// is: what follows the finger is its `DragObject`, the line's loose end. Its object is also a
// `DropTarget`.
class LearnedReviewItem : public TouchItem {
 public:
  void Describe(Fields& fields) override;

  int TheIndex = 0;  // of its word

  Vec3 LinePoint() const { return Peg->Position(); }
  void Open(bool open);  // to presses, and to the other row's lines
  void ErrorState();     // it blushes
  void DragRight();      // it is matched

  // The open card of that kind on which its line was dropped.
  template <class Other>
  Other* Partner() const {
    return TargetObject() ? TargetObject()->template Get<Other>() : nullptr;
  }

 protected:
  void Highlight(Color color);

 private:
  SceneObject* TargetObject() const;

  Ref<SceneObject> Peg;
  Ref<Image> ResultImage;
  Color errorColor{1, 0, 0, 1};
  RoutineHandle errorCor;
};

}  // namespace nimbra
