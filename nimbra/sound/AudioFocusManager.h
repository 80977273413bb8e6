#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Holds the device's audio focus for as long as it lives, where there is one. Losing it is only
// logged.
class AudioFocusManager final : public Component {
 public:
  void RequestAudioFocus();
  void AbandonAudioFocus();

 private:
  void OnStart() override { RequestAudioFocus(); }
  void OnDestroy() override { AbandonAudioFocus(); }

  bool requested_ = false;
};

}  // namespace nimbra
