#pragma once

#include "engine/core/Decoration.h"
#include "engine/motion/Ease.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/props/TouchItem.h"

namespace nimbra {

class Pulse;

// A word's picture with a frame that pulses. Every place that it can stand in is as large as the
// card, and scaled as the screen likes.
class CargoCard final : public TouchItem {
 public:
  enum class Look { Animated, Still, Live };  // a word shows its drawing if it lacks that

  void Describe(Fields& fields) override;

  Ref<Pulse> Frame;  // unless it is set, the card itself pulses

  int Word() const { return Picture->Word(); }
  // Of twins any is right. The one that is left when the other went in its place stands for that.
  bool Shows(int word) const;
  int StandsFor = -1;
  // Shows it as new in that place, with its animation held; it takes no presses yet.
  void Deal(int word, SceneObject* place, Look look = Look::Animated);
  void PutAway();  // hides it, and lets its picture go
  void Dye(Color color);
  void StartBlinking();

  // It swells and shrinks once, and takes no presses until that ends.
  void ShakeScale();
  void EndShake();
  bool IsShaking() const { return shake_.Running(); }

  // --- A right card takes no more presses, and its picture comes alive ---

  void Land(SceneObject* place, float scale = 1);
  void FlyTo(SceneObject* place, float seconds, Ease ease = Ease::Default);

  // --- A wrong one ---

  void ErrorRotate();
  void FlyBack();  // from where it was dropped, in an arc; it takes presses again when it is there

  // The target under the finger when that last moved, which outlasts a drag that is cut off.
  DropTarget* LastTarget() const;

 private:
  void OnPressed(PointerEvent&) override;
  void OnMoved(PointerEvent&) override;
  void MoveInto(SceneObject* place);
  Vec3 Footing(float scale) const;
  Routine Fly(float seconds, Ease ease);
  Routine Arc();
  Routine Bump();

  Ref<WordPicture> Picture;
  bool amongPhotos_ = false;
  Ref<Graphic> Paper;
  Decoration<SceneObject> Effect;  // when it has landed
  Ref<DropTarget> lastTarget_;
  RoutineHandle shake_;
};

}  // namespace nimbra
