#include "tests/engine/media/Ears.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>

#include <cstdlib>

#include "engine/core/Math.h"
#include "engine/core/Stage.h"
#include "engine/media/Mixer.h"

namespace engine {

Ears::Ears() {
  setenv("ALSOFT_DRIVERS", "null", /*replace=*/true);
  Service<Mixer>();  // it opens that; but its voices belong to the context that is current
  device_ = alcLoopbackOpenDeviceSOFT(nullptr);
  const ALCint form[] = {ALC_FORMAT_TYPE_SOFT,
                         ALC_FLOAT_SOFT,
                         ALC_FORMAT_CHANNELS_SOFT,
                         ALC_STEREO_SOFT,
                         ALC_FREQUENCY,
                         kRate,
                         0};
  context_ = alcCreateContext(device_, form);
  alcMakeContextCurrent(context_);
}

Ears::~Ears() {
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(context_);
  alcCloseDevice(device_);
}

void Ears::Frame(double busySeconds) {
  const double length = std::max(busySeconds, kFrameSeconds);
  Event<>& update = Stage::Current().At(Phase::Update);
  update.Add(this, [&] { Hear(busySeconds); });
  Stage::Current().Frame(std::exchange(lastFrame_, length));
  update.Remove(this);
  Hear(length - busySeconds);
}

void Ears::Play(double seconds) {
  for (int left = RoundToInt(seconds * kFramesPerSecond); left > 0; --left) Frame();
}

void Ears::Hear(double seconds) {
  std::vector<float> stereo(2 * RoundToInt(seconds * kRate));
  alcRenderSamplesSOFT(device_, stereo.data(), static_cast<ALCsizei>(stereo.size() / 2));
  for (size_t i = 0; i < stereo.size(); i += 2) heard.push_back(stereo[i]);
}

}  // namespace engine
