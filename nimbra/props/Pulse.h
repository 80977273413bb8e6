#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Lets the graphic of its object breathe: its alpha is |sin| of the time. At rest it is not seen.
//
//   <Image name="Glow" sprite="Kit/Art/Frame" color="$yellow"><Pulse Speed="2"/></Image>
class Pulse final : public Component {
 public:
  void Describe(Fields& fields) override;

  float Speed = 1;        // radians a second: one breath takes pi / Speed
  bool FromFull = false;  // 1 - |sin|: it begins opaque
  bool RealTime = false;  // it goes on while the lesson is paused

  void Start();  // from the beginning
  void Stop();
  bool Running() const { return running_; }

 private:
  void OnCreate() override { Show(); }
  void OnUpdate() override;
  void Show();

  bool running_ = false;
  float phase_ = 0;
};

}  // namespace nimbra
