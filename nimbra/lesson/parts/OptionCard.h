#pragma once

#include "engine/core/Decoration.h"
#include "engine/motion/Ease.h"
#include "nimbra/Engine.h"

namespace nimbra {

class WordPicture;

// One of the pictures to choose from. It carries the button; its game says what a tap means.
class OptionCard final : public Component {
 public:
  static constexpr float kAnswerSeconds = 0.5f;  // that `ShowAsAnswer` takes

  void Describe(Fields& fields) override;

  Ref<WordPicture> Picture;

  // Comes out fresh from the middle of its parent, and slides to that place in it.
  void SlideIn(Vec3 home, float scale, float delay);
  void Rest(Vec3 home, float scale);  // lies there instead, unless it is the answer
  void TurnDark(Color deep);          // it was wrong, and takes no more taps
  void ShowAsAnswer(const SceneObject& place, Ease ease);

  bool CanBeTapped() const;

 private:
  void Dye(Color color);

  Decoration<SceneObject> RightMark;
  Decoration<SceneObject> WrongMark;
  float scale_ = 1;  // while it may be chosen
};

}  // namespace nimbra
