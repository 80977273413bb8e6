#include "engine/media/Mixer.h"

#include <AL/alc.h>
#include <AL/alext.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cstdio>
#include <cstdlib>
#include <functional>

#include "engine/core/Log.h"
#include "engine/core/Stage.h"
#include "engine/media/sound/Voice.h"

namespace engine {
namespace {

// The sound libraries print each way to a device that they try in vain.
std::string ErrorOutputOf(const std::function<void()>& work) {
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::tmpfile(), std::fclose);
  const int usual = file ? dup(STDERR_FILENO) : -1;
  if (usual < 0) return work(), "";
  dup2(fileno(file.get()), STDERR_FILENO);
  work();
  dup2(usual, STDERR_FILENO);
  close(usual);

  std::string text(4000, '\0');
  std::rewind(file.get());
  text.resize(std::fread(text.data(), 1, text.size(), file.get()));
  return text;
}

}  // namespace

struct Mixer::Device {
  ALCdevice* device = alcOpenDevice(nullptr);
  ALCcontext* context = device ? alcCreateContext(device, nullptr) : nullptr;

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
    const std::array<ALCint, 3> attributes{ALC_REFRESH, wanted.rate / wanted.bufferSize, 0};
    return reset && reset(device, attributes.data());
  }
};

std::string Mixer::Configuration::Text() const {
  return std::to_string(rate) + " Hz, buffer " + std::to_string(bufferSize);
}

Mixer::Mixer() {
  if (!Stage::Current().Options().audible) return;
  // A mere look for a JACK server loads megabytes of libraries. Who wants it can name it.
  setenv("ALSOFT_DRIVERS", "-jack,", /*replace=*/false);
  std::shared_ptr<Device> device;
  const std::string complaints = ErrorOutputOf([&] { device = std::make_shared<Device>(); });
  if (!complaints.empty()) LogInfo(complaints);
  if (!device->context || !alcMakeContextCurrent(device->context)) {
    LogInfo("No sound device: playing in silence");
    return;
  }
  device_ = std::move(device);
  configuration_ = device_->Read();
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

}  // namespace engine
