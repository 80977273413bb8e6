#include "tools/voice/Speech.h"

#include <flite/flite.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <memory>
#include <numbers>
#include <numeric>
#include <regex>
#include <span>

// flite's voices come without a header.
extern "C" cst_voice* register_cmu_us_slt(const char* folder);
extern "C" cst_voice* register_cmu_us_rms(const char* folder);

namespace tools {
namespace {

constexpr float kPeak = 0.8f * kLevel;
constexpr float kLoudness = 0.22f * kLevel;  // 16 dB below the full scale
constexpr int kEdgeSamples = kSampleRate / 100;

double Sinc(double x) {
  return x == 0 ? 1 : std::sin(std::numbers::pi * x) / (std::numbers::pi * x);
}

// Reads `from` at `step` samples for each new one, through a windowed sinc filter.
std::vector<float> Resample(std::span<const short> from, double step) {
  constexpr int kReach = 8;
  const double cutoff = std::min(1.0, 1 / step);
  std::vector<float> to(static_cast<size_t>(from.size() / step));
  for (size_t i = 0; i < to.size(); ++i) {
    const double at = i * step;
    const long last = std::min<long>(std::floor(at + kReach), std::ssize(from) - 1);
    for (long near = std::max<long>(std::ceil(at - kReach), 0); near <= last; ++near) {
      to[i] += from[near] * Sinc((near - at) * cutoff) * Sinc((near - at) / kReach);
    }
  }
  return to;
}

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
  float peak = 1;
  for (const float sample : samples) peak = std::max(peak, std::abs(sample));
  const float gain = std::min(kPeak / peak, kLoudness / std::max(Loudness(samples), 1.0f));
  for (size_t i = 0; i < samples.size(); ++i) {
    const float fromEdge = std::min(i, samples.size() - 1 - i);
    samples[i] *= gain * std::min(fromEdge / kEdgeSamples, 1.0f);
  }
}

using Utterance = std::unique_ptr<cst_utterance, void (*)(cst_utterance*)>;

Utterance SayWords(const std::string& words, cst_voice* voice) {
  // The dictionary takes "read" for the past, but children are asked to do it.
  static const std::regex kRead(R"(\b([Rr])ead\b)");
  const std::string text = std::regex_replace(words, kRead, "$1eed");
  return {flite_synth_text(text.c_str(), voice), delete_utterance};
}

Utterance SaySounds(std::string sounds, cst_voice* voice) {
  for (char& letter : sounds) letter = static_cast<char>(std::tolower(letter));

  // A consonant that can't be held is heard only with a breath of vowel behind it: "buh".
  constexpr std::string_view kShort[] = {"b", "ch", "d", "g", "hh", "jh", "k", "p", "t", "w", "y"};
  const bool isShort = std::ranges::count(kShort, sounds) > 0;
  const float stretch = flite_get_param_float(voice->features, "duration_stretch", 1);
  flite_feat_set_float(voice->features, "duration_stretch", stretch * (isShort ? 1.3f : 2));
  Utterance utterance(
      flite_synth_phones(("pau " + sounds + (isShort ? " ax pau" : " pau")).c_str(), voice),
      delete_utterance);
  flite_feat_set_float(voice->features, "duration_stretch", stretch);
  return utterance;
}

void Append(Speech& speech, const Utterance& utterance) {
  const cst_wave* wave = utt_wave(utterance.get());
  const std::vector<float> samples =
      Resample({wave->samples, static_cast<size_t>(wave->num_samples)},
               static_cast<double>(wave->sample_rate) / kSampleRate);
  const float from = speech.Length();
  speech.samples.insert(speech.samples.end(), samples.begin(), samples.end());

  float start = from;
  for (const cst_item* segment = relation_head(utt_relation(utterance.get(), "Segment")); segment;
       segment = item_next(segment)) {
    const float end = std::min(from + item_feat_float(segment, "end"), speech.Length());
    speech.phonemes.push_back({item_feat_string(segment, "name"), start, end});
    start = end;
  }
}

}  // namespace

std::optional<Speaker> Speaker::Named(std::string_view name) {
  // clang-format off
  //                                                   pitch  pace
  if (name == "teacher") return Speaker{Throat::Woman, 1.08f, 0.88f};
  if (name == "man")     return Speaker{Throat::Man,   1.03f, 0.95f};
  if (name == "child")   return Speaker{Throat::Woman, 1.26f, 0.90f};
  if (name == "mascot")  return Speaker{Throat::Woman, 1.42f, 0.97f};
  // clang-format on
  return {};
}

Speech Speak(const std::string& text, const Speaker& speaker) {
  flite_init();
  std::srand(1);  // the hiss of consonants is random; the same line gives the same file
  cst_voice* voice = speaker.throat == Speaker::Throat::Woman ? register_cmu_us_slt(nullptr)
                                                              : register_cmu_us_rms(nullptr);
  flite_feat_set_float(voice->features, "duration_stretch", 1 / speaker.pace);
  flite_feat_set_float(voice->features, "f0_shift", speaker.pitch);

  Speech speech;
  const auto sayWords = [&](const std::string& words) {
    if (std::ranges::any_of(words, [](unsigned char c) { return std::isalnum(c); }))
      Append(speech, SayWords(words, voice));
  };
  static const std::regex kSounds("[A-Za-z]*/([A-Z ]+)/");
  std::smatch sounds;
  std::string rest = text;
  while (std::regex_search(rest, sounds, kSounds)) {
    sayWords(sounds.prefix());
    Append(speech, SaySounds(sounds[1], voice));
    rest = sounds.suffix();
  }
  sayWords(rest);
  Level(speech.samples);
  return speech;
}

}  // namespace tools
