#pragma once

#include "engine/ui/Button.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Locks the button of its object for two seconds after each click.
class ButtonProtector : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> SubObj;  // hidden meanwhile; may be left out

 private:
  void OnCreate() override;
  // No routine: a button that its own click hides must open again once it is shown.
  void OnUpdate() override;
  void OnClick();
  void Block(bool blocked);

  Ref<Button> SelfBtn;
  bool isClick = false;
  double tempTime = 0;
};

}  // namespace nimbra
