#include "tools/voice/Flite.h"

#include <flite/flite.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <memory>
#include <regex>

#include "tools/voice/Resample.h"

// flite's voices come without a header.
extern "C" cst_voice* register_cmu_us_slt(const char* folder);
extern "C" cst_voice* register_cmu_us_rms(const char* folder);

namespace tools {
namespace {

constexpr float kSlowPace = 0.7f;

// How each speaker sounds.
struct Throat {
  std::string_view speaker;
  cst_voice* (*voice)(const char*);
  float pitch;  // of the voice's own; the vowels stay as they are
  float pace;   // below 1 is slower
};
constexpr Throat kThroats[] = {
    {"teacher", register_cmu_us_slt, 1.08f, 0.88f},
    {"man", register_cmu_us_rms, 1.03f, 0.95f},
    {"child", register_cmu_us_slt, 1.26f, 0.90f},
    {"mascot", register_cmu_us_slt, 1.42f, 0.97f},
};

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
  std::vector<float> samples(wave->samples, wave->samples + wave->num_samples);
  for (float& sample : samples) sample /= 32768;
  samples = Resample(samples, static_cast<double>(wave->sample_rate) / kSampleRate);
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

Speech SayWithFlite(const std::string& text, const Speaker& speaker) {
  flite_init();
  std::srand(1);  // the hiss of consonants is random; the same line gives the same file
  const Throat& throat = *std::ranges::find(kThroats, speaker.name, &Throat::speaker);
  cst_voice* voice = throat.voice(nullptr);
  const float pace = throat.pace * speaker.pace * (speaker.slow ? kSlowPace : 1);
  flite_feat_set_float(voice->features, "duration_stretch", 1 / pace);
  flite_feat_set_float(voice->features, "f0_shift", throat.pitch);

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
  return speech;
}

}  // namespace tools
