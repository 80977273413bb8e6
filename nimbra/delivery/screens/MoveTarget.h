#pragma once

#include <string>

#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace engine {
class Text;
}

namespace nimbra {

class LoadingGameManager;

// One bubble of the loading game: it floats, bounces off the edges, and pops when it is tapped.
class MoveTarget : public Component, public PressHandler {
 public:
  void Describe(Fields& fields) override;

  void Launch(LoadingGameManager& owner, const std::string& letter);
  void Pop();
  void Park();

  Vec2 Speed{1};  // the least and the greatest, in world units a second
  Ref<SceneObject> Content;
  Ref<SceneObject> Effect;
  Ref<Text> text_Content;
  std::string popSound;

  bool CanMove = false;
  bool CanClick = false;
  Vec2 SpeedDir{0};

 private:
  void OnUpdate() override;
  void OnPointerClick(PointerEvent&) override { Pop(); }
  void Bounce(int axis);
  void DrawSpeed();

  Ref<LoadingGameManager> owner_;
  Vec2 moveSpeed_{0};
};

}  // namespace nimbra
