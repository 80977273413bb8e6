#pragma once

#include <memory>
#include <string>

#include "engine/core/Ref.h"

namespace engine {

class AudioSource;
class Voice;

// The sound device. A service of the stage; it opens the device at its first use, and only when
// the stage is audible. Without a device everything plays in silence. In the background it rests.
class Mixer : public Object {
 public:
  struct Configuration {
    int rate = 48'000;
    int bufferSize = 1024;  // frames mixed at a time

    std::string Text() const;
  };

  Mixer();
  ~Mixer() override;

  bool HasDevice() const { return device_ != nullptr; }
  Configuration Current() const { return configuration_; }
  // Asks for the power of two nearest to `frames`, within 128..4096. False if the device refuses;
  // it may also settle on another size, which `Current` then tells.
  bool RequestBufferSize(int frames);
  static int NearestBufferSize(int frames);

  // Null when nothing can be heard.
  std::unique_ptr<Voice> NewVoice(int rate, int channels);

  // While this one plays, all others take their time unheard.
  Ref<const AudioSource> solo;
  bool Mutes(const AudioSource* source = nullptr) const;  // null: a video

 private:
  struct Device;

  Configuration configuration_;
  std::shared_ptr<Device> device_;
};

}  // namespace engine
