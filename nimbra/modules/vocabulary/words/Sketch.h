#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

class WordPicture;

// A word's line drawing, which a crayon draws from left to right.
class Sketch final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<WordPicture> Picture;
  Ref<SceneObject> Drawn;  // shows as much of the picture as it is wide
  Ref<SceneObject> Edge;   // of the bare paper, over the end of that
  Ref<SceneObject> Crayon;

  void Show(int word);                        // nothing of it is drawn yet
  void DrawUpTo(float share, float seconds);  // never less than there is
  void GrowInto(const SceneObject& place, float seconds);
  void Leave();

 private:
  void SetDrawn(float share);

  float drawn_ = 0;
  RoutineHandle drawing_;
};

}  // namespace nimbra
