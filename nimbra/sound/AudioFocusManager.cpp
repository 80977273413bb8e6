#include "nimbra/sound/AudioFocusManager.h"

#include "engine/core/Stage.h"
#include "engine/media/AudioFocus.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {
namespace {

constexpr int kMusicStream = 3;
constexpr int kGranted = 1;
enum Focus { kGain = 1, kLoss = -1, kLossTransient = -2, kLossTransientCanDuck = -3 };

void LogChange(int change) {
  switch (change) {
    case kGain:
      return Print("Audio focus gained");
    case kLossTransientCanDuck:
      return Print("Audio focus lost temporarily, can duck");
    case kLossTransient:
      return Print("Audio focus lost temporarily");
    case kLoss:
      return Print("Audio focus lost permanently");
    default:
      return PrintWarnning("Unknown audio focus change");
  }
}

}  // namespace

void AudioFocusManager::RequestAudioFocus() {
  AudioFocus& focus = Service<AudioFocus>();
  if (!focus.request) return;
  if (!std::exchange(requested_, true)) focus.changed.Add(this, LogChange);
  if (focus.request(kMusicStream, kGain) == kGranted) return Print("Audio focus request granted");
  PrintWarnning("Failed to gain audio focus");
}

void AudioFocusManager::AbandonAudioFocus() {
  if (!std::exchange(requested_, false)) return;
  AudioFocus& focus = Service<AudioFocus>();
  focus.changed.Remove(this);
  if (focus.abandon() == kGranted) return Print("Audio focus abandoned");
  PrintWarnning("Failed to abandon audio focus");
}

}  // namespace nimbra
