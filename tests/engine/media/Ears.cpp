#include "tests/engine/media/Ears.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>

#include <cstdlib>

#include "engine/core/Math.h"
#include "engine/core/Stage.h"
#include "engine/media/Mixer.h"

namespace engine {

Ears::Ears(int channels) : channels_(channels) {
  setenv("ALSOFT_DRIVERS", "null", /*replace=*/true);
  Service<Mixer>();  // it opens that; but its voices belong to the context that is current
  device_ = alcLoopbackOpenDeviceSOFT(nullptr);
  const ALCint form[] = {ALC_FORMAT_TYPE_SOFT,
                         ALC_FLOAT_SOFT,
                         ALC_FORMAT_CHANNELS_SOFT,
                         channels > 1 ? ALC_STEREO_SOFT : ALC_MONO_SOFT,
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
  const int count = RoundToInt(seconds * kRate);
  std::vector<float> samples(count * channels_);
  alcRenderSamplesSOFT(device_, samples.data(), count);
  for (int i = 0; i < count; ++i) heard.push_back(samples[i * channels_]);
}

}  // namespace engine
