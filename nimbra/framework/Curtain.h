#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/Engine.h"

namespace engine {
class Animator;
class RawImage;
}  // namespace engine

namespace nimbra {

// Covers the whole screen between what a child has seen last and what comes next, so that it never
// sees how one is taken away and the other put up.
class Curtain final : public Component {
 public:
  static Curtain& Current();  // the UI manager's

  void Describe(Fields& fields) override;

  // Whatever leaves the screen from now on, what it shows at this moment stays in sight until the
  // curtain opens.
  void HoldPicture();
  // Clouds come together over what is seen. Where nothing has been seen yet, the loading screen's
  // picture lies there at once.
  void Close();
  void Open();  // once it is closed

 private:
  bool HoldsPicture() const;
  Routine Part();

  Decoration<SceneObject> First;
  Decoration<RawImage> Last;
  Decoration<Animator> Clouds;
  Completion closing_;
  bool nothingSeenYet_ = true;
  RoutineHandle parting_;
};

}  // namespace nimbra
