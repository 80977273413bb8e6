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

// The mean square of each piece of so many samples.
std::vector<float> Powers(std::span<const float> samples, size_t piece) {
  std::vector<float> powers((samples.size() + piece - 1) / piece);
  for (size_t i = 0; i < samples.size(); ++i) powers[i / piece] += samples[i] * samples[i] / piece;
  return powers;
}

// The root mean square of the tenths of a second in which something is said.
float Loudness(std::span<const float> samples) {
  std::vector<float> powers = Powers(samples, kSampleRate / 10);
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

// How many fiftieths of a second to cut off, so that `kept` of them are left before the speech.
// That is what stays above the room's noise for a while; a tap on the phone doesn't.
size_t RestBefore(const std::vector<float>& powers, int kept) {
  constexpr int kWhile = 6;
  constexpr int kReach = 15;  // a short sound so near belongs to the speech, such as a final "t"
  std::vector<float> held;    // the least power of each while
  for (size_t i = kWhile; i <= powers.size(); ++i)
    held.push_back(*std::min_element(powers.begin() + i - kWhile, powers.begin() + i));
  const float loudest = held.empty() ? 0 : std::ranges::max(held);
  if (loudest == 0) return 0;

  // Where nobody rests, the quietest tenth is soft sounds and no noise.
  std::vector<float> sorted = powers;
  std::ranges::sort(sorted);
  const float hush = std::clamp(4 * sorted[sorted.size() / 10], loudest / 10'000, loudest / 100);
  const auto isHeard = [hush](float power) { return power > hush; };
  const auto speech = std::ranges::find_if(held, isHeard) - held.begin();
  const auto near = powers.begin() + std::max<long>(speech - kReach, 0);
  const auto first = std::find_if(near, powers.end(), isHeard) - powers.begin();
  return first > kReach ? first - kept : 0;
}

void CutRests(std::vector<float>& samples) {
  constexpr size_t kFiftieth = kSampleRate / 50;
  std::vector<float> powers = Powers(samples, kFiftieth);
  const size_t before = RestBefore(powers, 5) * kFiftieth;
  std::ranges::reverse(powers);
  const size_t after = RestBefore(powers, 10) * kFiftieth;  // words fade into the noise
  samples = {samples.begin() + before, samples.end() - after};
}

// The phonemes of somebody else who says the same, stretched over what is heard of these samples. A
// room's noise has loud samples, too, but no loud hundredths of a second, nor has a breath.
std::vector<Phoneme> Stretched(std::vector<Phoneme> phonemes, std::span<const float> samples) {
  if (!phonemes.empty() && phonemes.front().name == "pau") phonemes.erase(phonemes.begin());
  if (!phonemes.empty() && phonemes.back().name == "pau") phonemes.pop_back();
  constexpr size_t kHundredth = kSampleRate / 100;
  const std::vector<float> powers = Powers(samples, kHundredth);
  const float hush = std::pow(Loudness(samples) / 15, 2.0f);
  const auto isHeard = [hush](float power) { return power > hush; };
  const auto first = std::ranges::find_if(powers, isHeard);
  const auto last = std::ranges::find_if(powers.rbegin(), powers.rend(), isHeard).base();
  if (phonemes.empty() || first >= last) return {};

  const float length = 1.0f * samples.size() / kSampleRate;
  const float from = (first - powers.begin()) / 100.0f;
  const float to = std::min((last - powers.begin()) / 100.0f, length);
  const float start = phonemes.front().start;
  const float stretch = (to - from) / (phonemes.back().end - start);
  for (Phoneme& phoneme : phonemes) {
    phoneme.start = from + (phoneme.start - start) * stretch;
    phoneme.end = from + (phoneme.end - start) * stretch;
  }
  phonemes.insert(phonemes.begin(), {"pau", 0, from});
  phonemes.push_back({"pau", to, length});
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
    CutRests(speech->samples);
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
