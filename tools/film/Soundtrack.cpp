/*
 * Mixes the music and the spoken lines of a film into one row of samples, and tells what an
 * actor's voice does at a given time. The constructor lays the music first and adds each line on
 * top, keeping its speech in takes_; Loudness and SoundAt later look there, through TakeAt, so
 * they hear the voice without the music.
 */
#include "tools/film/Soundtrack.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <ranges>
#include <sstream>

#include "tools/sound/Recipe.h"
#include "tools/voice/Recordings.h"

namespace film {
namespace {

using tools::kSampleRate;

constexpr float kMusicLevel = 0.2f;
constexpr float kMusicLoudness = 0.1f;
constexpr float kHush = 0.0001f;
// A twentieth of a second.
constexpr size_t kEar = kSampleRate / 20;  // the samples that make one loudness

tools::Speech Spoken(const Script::Line& line) {
  std::optional<tools::Speaker> speaker = tools::Speaker::Named(line.speaker);
  if (!speaker) throw std::runtime_error(line.speaker + " is no speaker");
  speaker->slow = line.slow;
  return tools::Speak(line.text, *speaker, line.until - line.from);
}

// A song from a shop is made as loud as can be, so it is turned down to what the recipes give.
tools::Samples Softened(tools::Samples music) {
  const float power = std::inner_product(music.begin(), music.end(), music.begin(), 0.0f);
  const float loudness = std::sqrt(power / std::max<size_t>(music.size(), 1));
  // The loudness is the root of the mean square: music at 0.25 is multiplied by 0.4. The lower
  // bound keeps silence from dividing by zero.
  tools::Amplify(music, kMusicLoudness / std::max(loudness, kHush), tools::kLevel);
  return music;
}

tools::Samples MusicOf(const Script& script, const std::string& recording) {
  // A recording takes the place of the recipe, which then isn't even read.
  if (!recording.empty()) {
    std::optional<tools::Speech> music = tools::ReadRecording(recording);
    if (!music) throw std::runtime_error("the music can't be read");
    return Softened(std::move(music->samples));
  }
  if (script.music.empty()) return {};
  std::istringstream recipe(script.music);
  try {
    return tools::Perform(recipe);
  } catch (const tools::RecipeError& error) {
    throw std::runtime_error("its music, line " + std::to_string(error.line) + ": " + error.what());
  }
}

}  // namespace

Soundtrack::Soundtrack(const Script& script, const std::string& recordedMusic)
    : samples_(script.seconds * kSampleRate) {
  const tools::Samples music = MusicOf(script, recordedMusic);
  for (size_t i = 0; i < samples_.size() && !music.empty(); ++i) {  // again and again
    // Stays at 1 until the last second, then falls evenly: half a second before the end it is 0.5.
    const float fade = std::min(1.0f, static_cast<float>(samples_.size() - i) / kSampleRate);
    samples_[i] = music[i % music.size()] * kMusicLevel * fade;
  }
  for (const Script::Line& line : script.lines) {
    takes_.push_back({line.actor, line.from, Spoken(line)});
    size_t at = line.from * kSampleRate;
    for (const float sample : takes_.back().speech.samples) {
      // What is spoken beyond the end of the film is dropped.
      if (at < samples_.size()) samples_[at++] += sample;
    }
  }
}

const Soundtrack::Take* Soundtrack::TakeAt(int actor, double time) const {
  for (const Take& take : std::views::reverse(takes_)) {  // a line may begin while one fades away
    // The length of the speech counts here, not the line's own end.
    if (take.actor == actor && time >= take.from && time < take.from + take.speech.Length()) {
      return &take;
    }
  }
  return nullptr;
}

float Soundtrack::Loudness(int actor, double time) const {
  const Take* take = TakeAt(actor, time);
  if (!take) return 0;
  const std::vector<float>& voice = take->speech.samples;
  // TakeAt has made sure that time isn't before the take, so this can't be negative.
  const size_t first = (time - take->from) * kSampleRate;
  float peak = 0;
  for (size_t i = first; i < std::min(first + kEar, voice.size()); ++i) {
    peak = std::max(peak, std::abs(voice[i]));
  }
  // A peak of two thirds of kLevel already counts as full loudness.
  return std::min(1.0f, peak * 1.5f / tools::kLevel);
}

std::optional<Soundtrack::Sound> Soundtrack::SoundAt(int actor, double time) const {
  const Take* take = TakeAt(actor, time);
  if (!take) return {};
  const double passed = time - take->from;
  const std::vector<tools::Phoneme>& phonemes = take->speech.phonemes;
  // Takes the first phoneme that isn't over yet, which relies on their being in order of time.
  const auto now = std::ranges::find_if(phonemes, [=](const auto& p) { return passed < p.end; });
  if (now == phonemes.end()) return {};
  // A breath has the lips of the vowel that follows.
  if (now->name == "hh" && now + 1 != phonemes.end()) return Sound{now[1].name, 0};
  // For a phoneme from 0.2 to 0.3 the share at 0.25 is 0.5.
  return Sound{now->name, (passed - now->start) / (now->end - now->start)};
}

}  // namespace film
