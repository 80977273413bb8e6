#pragma once

#include "engine/motion/Animator.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Lets a screen's buttons and clips open and close something, through the triggers "Open" and
// "Close" of its animator.
class BotAnimationControl : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<Animator> anim;  // left out: the one of its own object

  void Open() { SetOnly("Open"); }
  void Close() { SetOnly("Close"); }

 private:
  void OnStart() override;
  void SetOnly(const char* trigger);
};

}  // namespace nimbra
