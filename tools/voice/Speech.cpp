#include "tools/voice/Speech.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <span>

#include "tools/voice/Flite.h"
#include "tools/voice/Recordings.h"

namespace tools {
namespace {

constexpr float kPeak = 0.8f * kLevel;
constexpr float kLoudness = 0.22f * kLevel;  // 16 dB below the full scale
constexpr float kHush = 0.0001f;
constexpr float kMurmur = 0.001f;  // 60 dB below the full scale: what a recorder adds by itself
constexpr int kEdgeSamples = kSampleRate / 100;
constexpr int kPeakSamples = kSampleRate / 200;  // before and after it
constexpr float kRest = 0.3f;                    // seconds after a recording, before the next one

// The root mean square of the tenths of a second in which something is said.
float Loudness(std::span<const float> samples) {
  constexpr size_t kTenth = kSampleRate / 10;
  std::vector<float> powers((samples.size() + kTenth - 1) / kTenth);
  for (size_t i = 0; i < samples.size(); ++i)
    powers[i / kTenth] += samples[i] * samples[i] / kTenth;
  if (powers.empty()) return 0;
  std::erase_if(powers, [hush = std::ranges::max(powers) / 100](float p) { return p < hush; });
  return std::sqrt(std::reduce(powers.begin(), powers.end()) / powers.size());
}

// Every line is equally loud, and starts and ends in silence.
void Level(std::vector<float>& samples) {
  Amplify(samples, kLoudness / std::max(Loudness(samples), kHush), kPeak);
  const int count = static_cast<int>(samples.size());
  for (int i = 0; i < count; ++i) {
    const float fromEdge = std::min(i, count - 1 - i);
    samples[i] *= std::min(fromEdge / kEdgeSamples, 1.0f);
  }
}

// The phonemes of somebody else who says the same, stretched over what is heard of these samples.
std::vector<Phoneme> Stretched(std::vector<Phoneme> phonemes, std::span<const float> samples) {
  if (!phonemes.empty() && phonemes.front().name == "pau") phonemes.erase(phonemes.begin());
  if (!phonemes.empty() && phonemes.back().name == "pau") phonemes.pop_back();
  const auto isHeard = [hush = Loudness(samples) / 10](float s) { return std::abs(s) > hush; };
  const auto first = std::ranges::find_if(samples, isHeard);
  const auto last = std::ranges::find_if(samples.rbegin(), samples.rend(), isHeard).base();
  if (phonemes.empty() || first >= last) return {};

  const float from = 1.0f * (first - samples.begin()) / kSampleRate;
  const float to = 1.0f * (last - samples.begin()) / kSampleRate;
  const float start = phonemes.front().start;
  const float stretch = (to - from) / (phonemes.back().end - start);
  for (Phoneme& phoneme : phonemes) {
    phoneme.start = from + (phoneme.start - start) * stretch;
    phoneme.end = from + (phoneme.end - start) * stretch;
  }
  phonemes.insert(phonemes.begin(), {"pau", 0, from});
  phonemes.push_back({"pau", to, 1.0f * samples.size() / kSampleRate});
  return phonemes;
}

}  // namespace

void Amplify(std::vector<float>& samples, float gain, float most) {
  const int count = static_cast<int>(samples.size());
  std::vector<float> gains(count, gain);
  for (int i = 0; i < count; ++i) {
    const float least = most / std::max(std::abs(samples[i]), kHush);
    if (least >= gain) continue;
    const int last = std::min(i + kPeakSamples, count - 1);
    for (int near = std::max(i - kPeakSamples, 0); near <= last; ++near) {
      const float away = static_cast<float>(std::abs(near - i)) / kPeakSamples;
      gains[near] = std::min(gains[near], std::lerp(least, gain, away * away * (3 - 2 * away)));
    }
  }
  for (int i = 0; i < count; ++i) samples[i] *= gains[i];
}

bool Speech::IsHeard() const { return Loudness(samples) > kMurmur; }

std::optional<Speaker> Speaker::Named(std::string_view name) {
  constexpr std::string_view kNames[] = {"teacher", "man", "child", "mascot"};
  if (std::ranges::count(kNames, name) == 0) return {};
  return Speaker{std::string(name)};
}

Speech Speak(const std::string& text, const Speaker& speaker, float most) {
  std::optional<Speech> speech = Recordings().Play({text, speaker});
  const bool isRecorded = speech.has_value();
  if (!isRecorded) {
    speech = SayWithFlite(text, speaker);
    if (const float excess = speech->Length() / most; excess > 1) {
      Speaker hurried = speaker;
      hurried.pace *= excess;
      speech = SayWithFlite(text, hurried);
    }
  } else if (speech->phonemes.empty()) {
    speech->phonemes = Stretched(SayWithFlite(text, speaker).phonemes, speech->samples);
  }
  Level(speech->samples);
  if (isRecorded) {
    const float end = speech->Length();
    speech->samples.resize(speech->samples.size() + std::lround(kRest * kSampleRate));
    speech->phonemes.push_back({"pau", end, speech->Length()});
  }
  return *std::move(speech);
}

}  // namespace tools
