#include "engine/media/Mixer.h"

#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <array>
#include <bit>

#include "engine/core/Log.h"
#include "engine/core/Stage.h"
#include "engine/media/AudioSource.h"
#include "engine/media/sound/Voice.h"

namespace engine {
namespace {

// Headphones would get one by themselves, in which left is not only left.
constexpr std::array<ALCint, 3> kNoSimulatedRoom{ALC_HRTF_SOFT, ALC_FALSE, 0};

}  // namespace

struct Mixer::Device {
  ALCdevice* device = alcOpenDevice(nullptr);
  ALCcontext* context = device ? alcCreateContext(device, kNoSimulatedRoom.data()) : nullptr;

  ~Device() {
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
  }

  Configuration Read() const {
    ALCint rate = 0, mixesPerSecond = 0;
    alcGetIntegerv(device, ALC_FREQUENCY, 1, &rate);
    alcGetIntegerv(device, ALC_REFRESH, 1, &mixesPerSecond);
    return {rate, NearestBufferSize(rate / std::max(mixesPerSecond, 1))};
  }

  bool Reset(Configuration wanted) const {
    const auto reset =
        reinterpret_cast<LPALCRESETDEVICESOFT>(alcGetProcAddress(device, "alcResetDeviceSOFT"));
    const std::array<ALCint, 5> attributes{ALC_REFRESH, wanted.rate / wanted.bufferSize,
                                           ALC_HRTF_SOFT, ALC_FALSE, 0};
    return reset && reset(device, attributes.data());
  }

  // While it runs, it wakes a hundred times a second, and keeps a phone awake.
  void Rest(bool rests) const {
    const auto call = reinterpret_cast<LPALCDEVICEPAUSESOFT>(
        alcGetProcAddress(device, rests ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT"));
    if (call) call(device);
  }
};

std::string Mixer::Configuration::Text() const {
  return std::to_string(rate) + " Hz, buffer " + std::to_string(bufferSize);
}

Mixer::Mixer() {
  if (!Stage::Current().Options().audible) return;
  auto device = std::make_shared<Device>();
  if (!device->context || !alcMakeContextCurrent(device->context)) {
    LogInfo("No sound device: playing in silence");
    return;
  }
  device_ = std::move(device);
  configuration_ = device_->Read();
  Stage::Current().backgroundChanged.Add(this, [this](bool away) { device_->Rest(away); });
}

Mixer::~Mixer() = default;

int Mixer::NearestBufferSize(int frames) {
  const int wanted = std::clamp(frames, 128, 4096);
  const int below = static_cast<int>(std::bit_floor(static_cast<unsigned>(wanted)));
  return wanted - below < 2 * below - wanted ? below : 2 * below;
}

bool Mixer::RequestBufferSize(int frames) {
  const Configuration wanted{configuration_.rate, NearestBufferSize(frames)};
  if (wanted.bufferSize == configuration_.bufferSize) return true;
  if (device_ && !device_->Reset(wanted)) return false;
  configuration_ = device_ ? device_->Read() : wanted;
  return true;
}

std::unique_ptr<Voice> Mixer::NewVoice(int rate, int channels) {
  return device_ ? std::make_unique<Voice>(device_, rate, channels) : nullptr;
}

bool Mixer::Mutes(const AudioSource* source) const {
  return solo && solo->IsPlaying() && solo != source;
}

}  // namespace engine
