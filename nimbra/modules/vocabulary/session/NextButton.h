#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// The session's way on, beside a `Button`. It presses itself after 3 s, or after 20 s for a child
// who is busy with something else, but never while it is locked.
class NextButton : public Component {
 public:
  void Offer();
  void Tick();  // in the frames that count
  void ChildIsBusy() { patient_ = true; }
  void Lock(bool locked);
  bool WasPressed() const { return pressed_; }
  void ForgetPress() { pressed_ = false; }

 private:
  void OnCreate() override;

  float seconds_ = 0;
  bool patient_ = false;
  bool pressed_ = false;
};

}  // namespace nimbra
