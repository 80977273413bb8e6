#include "tools/sound/Instruments.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <numbers>
#include <random>

#include "tools/voice/Speech.h"

namespace tools {
namespace {

constexpr double kTurn = 2 * std::numbers::pi;
constexpr float kPeak = 0.5f;

struct Overtone {
  float ratio;  // to the note's pitch
  float level;
  float decay;  // how fast it dies away over the note; 0 holds
};
using Timbre = std::initializer_list<Overtone>;

struct Edges {
  float attack;  // seconds
  float release;
};
constexpr Edges kStruck{0.003f, 0.04f};
constexpr Edges kBlown{0.03f, 0.07f};

float Ease(float share) { return share >= 1 ? 1 : share * share * (3 - 2 * share); }

Samples Shaped(Samples samples, Edges edges) {
  const float count = samples.size();
  const float attack = std::min(edges.attack * kSampleRate, count / 2);
  const float release = std::min(edges.release * kSampleRate, count / 2);
  float peak = 1e-6f;
  for (size_t i = 0; i < samples.size(); ++i) {
    samples[i] *= Ease(i / attack) * Ease((count - 1 - i) / release);
    peak = std::max(peak, std::abs(samples[i]));
  }
  for (float& sample : samples) sample *= kPeak / peak;
  return samples;
}

// `pitchAt` is given the share of the note that has gone by.
Samples Tone(auto pitchAt, float seconds, Timbre timbre, Edges edges) {
  Samples samples(std::lround(seconds * kSampleRate));
  double phase = 0;
  for (size_t i = 0; i < samples.size(); ++i) {
    const float share = static_cast<float>(i) / samples.size();
    const float pitch = pitchAt(share);
    phase += kTurn * pitch / kSampleRate;
    for (const auto& [ratio, level, decay] : timbre) {
      if (pitch * ratio > 0.45f * kSampleRate) continue;
      samples[i] += level * std::exp(-decay * share) * std::sin(phase * ratio);
    }
  }
  return Shaped(std::move(samples), edges);
}

auto Steady(float pitch) {
  return [=](float) { return pitch; };
}

auto Wavering(float pitch, float seconds) {
  return [=](float share) { return pitch * (1 + 0.004f * std::sin(kTurn * 5 * share * seconds)); };
}

auto Gliding(float from, float to) {
  return [=](float share) { return from * std::pow(to / from, share); };
}

// Noise through a band-pass filter.
Samples Noise(auto pitchAt, float seconds, float decay, Edges edges) {
  constexpr float kDamping = 0.9f;
  Samples samples(std::lround(seconds * kSampleRate));
  std::minstd_rand random;
  float band = 0, low = 0;
  for (size_t i = 0; i < samples.size(); ++i) {
    const float share = static_cast<float>(i) / samples.size();
    const float white = 2.0f * random() / static_cast<float>(random.max()) - 1;
    const float gain = std::tan(kTurn / 2 * std::min(pitchAt(share) / kSampleRate, 0.45f));
    const float passed = (band + gain * (white - low)) / (1 + gain * (gain + kDamping));
    band = 2 * passed - band;
    low += 2 * gain * passed;
    samples[i] = passed * std::exp(-decay * share);
  }
  return Shaped(std::move(samples), edges);
}

Samples Pluck(float pitch, float seconds) {
  return Tone(Steady(pitch), seconds, {{1, 1, 4}, {2, 0.4f, 7}, {3, 0.18f, 11}, {4, 0.07f, 16}},
              kStruck);
}

Samples Chime(float pitch, float seconds) {
  return Tone(Steady(pitch), seconds,
              {{1, 1, 4}, {1.003f, 0.25f, 4}, {2, 0.22f, 7}, {4.07f, 0.1f, 18}, {5.4f, 0.04f, 30}},
              kStruck);
}

Samples Marimba(float pitch, float seconds) {
  return Tone(Steady(pitch), seconds, {{1, 1, 5}, {4, 0.25f, 22}, {9.9f, 0.04f, 60}}, kStruck);
}

Samples Bass(float pitch, float seconds) {
  return Tone(Steady(pitch), seconds, {{1, 1, 2}, {2, 0.5f, 3}, {3, 0.2f, 6}}, {0.008f, 0.08f});
}

Samples Drum(float pitch, float seconds) {
  const auto falling = [=](float share) { return pitch * (1 + std::exp(-35 * share * seconds)); };
  return Tone(falling, seconds, {{1, 1, 7}, {1.6f, 0.25f, 16}}, kStruck);
}

Samples Shaker(float pitch, float seconds) {
  return Noise(Steady(pitch), std::min(seconds, 0.12f), 4, {0.015f, 0.03f});
}

Samples Flute(float pitch, float seconds) {
  return Tone(Wavering(pitch, seconds), seconds, {{1, 1, 0.3f}, {2, 0.2f, 0.5f}, {3, 0.06f, 1}},
              kBlown);
}

Samples Horn(float pitch, float seconds) {
  return Tone(Wavering(pitch, seconds), seconds,
              {{1, 1, 0.3f}, {2, 0.7f, 0.5f}, {3, 0.45f, 0.8f}, {4, 0.25f, 1}, {5, 0.1f, 2}},
              kBlown);
}

Samples Pad(float pitch, float seconds) {
  return Tone(Steady(pitch), seconds, {{1, 1, 0}, {1.004f, 0.4f, 0}, {2.002f, 0.2f, 0}},
              {0.3f, 0.4f});
}

// A syllable of a giggle: a breath, then an "ee" from a small throat.
Samples Hee(float pitch, float seconds) {
  const Samples breath = Noise(Steady(4200), 0.5f * seconds, 1, {0.02f, 0.03f});
  const Samples voice = Tone(Gliding(1.08f * pitch, 0.86f * pitch), 0.75f * seconds,
                             {{1, 1, 1},
                              {2, 0.35f, 1},
                              {3, 0.1f, 1},
                              {4, 0.05f, 1},
                              {6, 0.06f, 1},
                              {7, 0.12f, 1},
                              {8, 0.16f, 1},
                              {9, 0.1f, 1}},
                             {0.015f, 0.06f});
  Samples hee(std::lround(seconds * kSampleRate));
  for (size_t i = 0; i < breath.size(); ++i) hee[i] += 0.12f * breath[i];
  for (size_t i = 0; i < voice.size(); ++i) hee[hee.size() - voice.size() + i] += voice[i];
  return hee;
}

constexpr Instrument kInstruments[] = {
    {"pluck", 0.5f, Pluck},  {"chime", 0.9f, Chime}, {"marimba", 0.3f, Marimba},
    {"bass", 0.05f, Bass},   {"drum", 0, Drum},      {"shaker", 0, Shaker},
    {"flute", 0.03f, Flute}, {"horn", 0, Horn},      {"pad", 0.3f, Pad},
    {"hee", 0, Hee},
};

}  // namespace

const Instrument* FindInstrument(std::string_view name) {
  const auto found = std::ranges::find(kInstruments, name, &Instrument::name);
  return found == std::end(kInstruments) ? nullptr : found;
}

Samples Slide(float from, float to, float seconds) {
  return Tone(Gliding(from, to), seconds, {{1, 1, 1}, {2, 0.12f, 2}}, {0.008f, 0.06f});
}

Samples Boing(float pitch, float seconds) {
  const auto bouncing = [=](float share) {
    const float swing = std::sin(kTurn * 14 * share * seconds) * std::exp(-3 * share);
    return pitch * (1 + 0.4f * share + 0.3f * swing);
  };
  return Tone(bouncing, seconds, {{1, 1, 3}, {2, 0.35f, 4}, {3, 0.12f, 6}}, kStruck);
}

Samples Whoosh(float from, float to, float seconds) {
  return Noise(Gliding(from, to), seconds, 0, {seconds * 0.4f, seconds * 0.5f});
}

Samples Tap(float pitch, float seconds) {
  return Noise(Steady(pitch), seconds, 7, {0.001f, 0.02f});
}

}  // namespace tools
