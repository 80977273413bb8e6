#include "tools/say/Acting.h"

#include <algorithm>
#include <glm/gtc/constants.hpp>
#include <numeric>
#include <vector>

#include "nimbra/schema/data.pb.h"

namespace tools {
namespace {

using namespace nimbra;
using engine::Vec3;

constexpr int kSpokenRate = 60;  // of which the player keeps every second frame
constexpr int kRestingRate = 30;
constexpr float kPlayerFrame = 1.0f / 30;
constexpr float kLead = 0.05f;      // lips move before the sound comes
constexpr float kOverlap = 0.016f;  // how far a sound reaches into its neighbours
constexpr float kBlinkSeconds = 0.26f;

// A pose of the mouth and the phonemes that have it. Where neighbours overlap, the one of more
// strength shows: lips must meet for a "p", while a "k" takes the shape of the vowels around it.
struct Viseme {
  std::string_view phonemes;
  float strength, jaw, wide, funnel, pucker, press, teeth, bite;
  std::string_view glidesTo;
};

// clang-format off
constexpr Viseme kVisemes[] = {
  //                 strength  jaw   wide  funnel pucker press teeth bite
  {" pau ",             0.7f, 0,     0,    0,     0,     0,    0,    0},
  {" p b m ",           9,    0,     0,    0,     0.1f,  0.8f, 0,    0},
  {" f v ",             5,    0.04f, 0.1f, 0,     0,     0,    0.6f, 0.9f},
  {" th dh ",           1.2f, 0.24f, 0.1f, 0,     0,     0,    0.4f, 0},
  {" s z ",             2,    0.06f, 0.5f, 0,     0,     0,    0.8f, 0},
  {" sh zh ch jh ",     2,    0.08f, 0,    0.6f,  0.1f,  0,    0.7f, 0},
  {" t d n ",           0.8f, 0.14f, 0.2f, 0,     0,     0,    0.5f, 0},
  {" l ",               0.6f, 0.32f, 0.1f, 0,     0,     0,    0.3f, 0},
  {" k g ng hh ",       0.3f, 0.3f,  0.1f, 0,     0,     0,    0.2f, 0},
  {" r er axr ",        1,    0.2f,  0,    0.4f,  0.25f, 0,    0.2f, 0},
  {" w uw ",            2.5f, 0.1f,  0,    0.3f,  0.7f,  0,    0,    0},
  {" uh ",              1,    0.24f, 0,    0.4f,  0.4f,  0,    0,    0},
  {" iy y ",            1,    0.2f,  0.8f, 0,     0,     0,    0.6f, 0},
  {" ih ",              1,    0.32f, 0.5f, 0,     0,     0,    0.4f, 0},
  {" eh ",              1,    0.52f, 0.4f, 0,     0,     0,    0.3f, 0},
  {" ae ",              1.2f, 0.78f, 0.5f, 0,     0,     0,    0.3f, 0},
  {" ax ah ",           0.8f, 0.5f,  0,    0,     0,     0,    0.1f, 0},
  {" aa ",              1.2f, 0.92f, 0,    0.1f,  0,     0,    0,    0},
  {" ao ",              1.2f, 0.66f, 0,    0.65f, 0.1f,  0,    0,    0},
  {" ey ",              1,    0.5f,  0.5f, 0,     0,     0,    0.3f, 0, "iy"},
  {" ay ",              1.2f, 0.88f, 0.2f, 0,     0,     0,    0.1f, 0, "ih"},
  {" aw ",              1.2f, 0.88f, 0.2f, 0,     0,     0,    0.1f, 0, "uw"},
  {" ow ",              1.4f, 0.55f, 0,    0.7f,  0.2f,  0,    0,    0, "uw"},
  {" oy ",              1.2f, 0.55f, 0,    0.7f,  0.15f, 0,    0,    0, "iy"},
};
// clang-format on

const Viseme& VisemeOf(std::string_view phoneme) {
  for (const Viseme& viseme : kVisemes) {
    if (viseme.phonemes.find(" " + std::string(phoneme) + " ") != phoneme.npos) return viseme;
  }
  return VisemeOf("ax");
}

struct Held {
  const Viseme& viseme;
  float start, end;
};

std::vector<Held> MouthPoses(const Speech& speech) {
  std::vector<Held> poses;
  for (const auto& [name, start, end] : speech.phonemes) {
    const Viseme& viseme = VisemeOf(name);
    const float glide = viseme.glidesTo.empty() ? end : std::lerp(start, end, 0.6f);
    poses.push_back({viseme, start, glide});
    if (glide < end) poses.push_back({VisemeOf(viseme.glidesTo), glide, end});
  }
  poses.push_back({VisemeOf("pau"), poses.empty() ? 0 : poses.back().end, speech.Length() + 1});
  return poses;
}

float Bell(float distance, float width) { return std::exp(-distance * distance / (width * width)); }

void SetBoth(BlendShapeData& frame, FaceShape left, FaceShape right, float weight) {
  frame.Set(left, weight);
  frame.Set(right, weight);
}

float Blended(const std::vector<Held>& poses, float Viseme::*part, float time) {
  float sum = 0, weights = 0;
  for (const auto& [viseme, start, end] : poses) {
    const float weight = viseme.strength * Bell(time - std::clamp(time, start, end), kOverlap);
    sum += weight * viseme.*part;
    weights += weight;
  }
  return sum / weights;
}

void ShapeMouth(BlendShapeData& frame, const std::vector<Held>& poses, float time, float smile) {
  // The player goes only half the way in a frame, which would blur short sounds: aim beyond them.
  const auto blend = [&](float Viseme::*part) {
    const float now = Blended(poses, part, time);
    return engine::Clamp01(now + 0.8f * (now - Blended(poses, part, time - kPlayerFrame)));
  };
  frame.Set(JAW_OPEN, blend(&Viseme::jaw));
  frame.Set(MOYTH_FUNNEL, blend(&Viseme::funnel));
  frame.Set(MOUTH_PUCKER, blend(&Viseme::pucker));
  frame.Set(MOUTH_ROLL_LOWER, blend(&Viseme::bite));
  SetBoth(frame, MOUTH_STRETCH_LEFT, MOUTH_STRETCH_RIGHT, blend(&Viseme::wide));
  SetBoth(frame, MOUTH_PRESS_LEFT, MOUTH_PRESS_RIGHT, blend(&Viseme::press));
  SetBoth(frame, MOUTH_UPPER_UP_LEFT, MOUTH_UPPER_UP_RIGHT, blend(&Viseme::teeth));
  SetBoth(frame, MOUTH_LOWER_DOWN_LEFT, MOUTH_LOWER_DOWN_RIGHT,
          blend(&Viseme::teeth) * (1 - blend(&Viseme::bite)));

  // Round lips can't smile.
  const float roundness = std::min(frame.Get(MOYTH_FUNNEL) + frame.Get(MOUTH_PUCKER), 1.0f);
  SetBoth(frame, MOUTH_SMILE_LEFT, MOUTH_SMILE_RIGHT, smile * (1 - roundness));
}

void ShapeEyes(BlendShapeData& frame, const Mood& mood, float lift,
               const std::vector<float>& blinks) {
  SetBoth(frame, CHEEK_SQUINT_LEFT, CHEEK_SQUINT_RIGHT, mood.cheeks);
  SetBoth(frame, BROW_OUTER_UP_LEFT, BROW_OUTER_UP_RIGHT, std::min(mood.brows + lift, 1.0f));
  frame.Set(BROW_INNER_UP, std::min(mood.brows + mood.innerBrows + lift, 1.0f));
  float shut = 0;
  for (const float start : blinks) {
    const float share = (frame.MeshTime - start) / kBlinkSeconds;
    shut = std::max(shut, std::min({share * 8, (1 - share) * 2.5f, 1.0f}));
  }
  SetBoth(frame, EYE_BLINK_LEFT, EYE_BLINK_RIGHT, shut);
}

// Turns the head by degrees (up, to the viewer's left, counter-clockwise); the eyes stay with the
// child.
void TurnHead(BlendShapeData& frame, Vec3 degrees) {
  frame.Trans = glm::mat4_cast(engine::Quat(glm::radians(degrees * 2.0f)));  // the player halves it
  const engine::Vec2 gaze = engine::Vec2(degrees) / 25.0f;
  SetBoth(frame, EYE_LOOL_DOW_LEFT, EYE_LOOK_DOWN_RIGHT, std::max(gaze.x, 0.0f));
  SetBoth(frame, EYE_LOOK_UP_LEFT, EYE_LOOK_UP_RIGHT, std::max(-gaze.x, 0.0f));
  SetBoth(frame, EYE_LOOK_OUT_LEFT, EYE_LOOK_IN_RIGHT, std::max(gaze.y, 0.0f));
  SetBoth(frame, EYE_LOOK_IN_LEFT, EYE_LOOK_OUT_RIGHT, std::max(-gaze.y, 0.0f));
}

// The moments that she underlines: the longest vowels, no two close together.
std::vector<float> Stresses(const Speech& speech) {
  std::vector<Phoneme> vowels = speech.phonemes;
  std::erase_if(vowels,
                [](const Phoneme& sound) { return sound.name.find_first_of("aeiou") != 0; });
  std::ranges::sort(vowels, {}, [](const Phoneme& sound) { return sound.start - sound.end; });
  std::vector<float> stresses;
  for (const Phoneme& vowel : vowels) {
    const auto isNear = [&](float other) { return std::abs(other - vowel.start) < 0.7f; };
    if (std::ranges::none_of(stresses, isNear)) stresses.push_back(vowel.start);
  }
  return stresses;
}

}  // namespace

std::optional<Mood> Mood::Named(std::string_view name) {
  // clang-format off
  //                                 smile  cheeks brows  inner  tilt
  if (name == "kind")    return Mood{0.6f,  0.25f, 0.15f, 0.1f,  0};
  if (name == "happy")   return Mood{1,     0.7f,  0.45f, 0.05f, 3};
  if (name == "curious") return Mood{0.4f,  0.05f, 0.6f,  0.1f, -5};
  if (name == "sorry")   return Mood{0.25f, 0.15f, 0,     0.8f,  5};
  // clang-format on
  return {};
}

FaceFrames Act(const Speech& speech, std::string_view text, const Mood& mood) {
  const std::vector<Held> poses = MouthPoses(speech);
  const std::vector<float> stresses = Stresses(speech);
  const float length = speech.Length();
  const float whim = std::accumulate(text.begin(), text.end(), 0u) % 16 / 16.0f;  // lines differ
  std::vector<float> blinks;
  for (float at = 0.5f + 2 * whim; at + kBlinkSeconds < length; at += 2.9f) blinks.push_back(at);

  // The last frame is one that the player keeps.
  FaceFrames frames(2 * static_cast<size_t>(std::ceil(length * kSpokenRate / 2)) + 1);
  for (int i = 0; BlendShapeData & frame : frames) {
    const float time = frame.MeshTime = static_cast<float>(i++) / kSpokenRate;
    float stress = 0;
    for (const float at : stresses) stress += Bell(time - at - 0.05f, 0.2f);
    const float asking = text.ends_with('?') ? glm::smoothstep(length - 1, length - 0.4f, time) : 0;
    ShapeMouth(frame, poses, time + kLead, mood.smile);
    ShapeEyes(frame, mood, 0.3f * stress + 0.4f * asking, blinks);

    const float phase = glm::two_pi<float>() * whim;
    const Vec3 turn(1 - 4 * stress + 2 * asking, 3 * std::sin(1.7f * time + phase),
                    mood.tilt + 1.5f * std::sin(1.1f * time + 3 * phase) - 4 * asking);
    TurnHead(frame, turn * glm::smoothstep(0.0f, 0.35f, std::min(time, length + 0.1f - time)));
  }
  return frames;
}

FaceFrames Rest(float seconds, const Mood& mood) {
  std::vector<float> blinks;
  for (float at = 0.6f; at + kBlinkSeconds < seconds; at += blinks.size() % 2 ? 3.4f : 2.5f) {
    blinks.push_back(at);
  }
  FaceFrames frames(static_cast<size_t>(seconds * kRestingRate) + 1);
  for (int i = 0; BlendShapeData & frame : frames) {
    frame.MeshTime = static_cast<float>(i++) / kRestingRate;
    const auto wave = [&](int rounds) {
      return std::sin(glm::two_pi<float>() * rounds * frame.MeshTime / seconds);
    };
    SetBoth(frame, MOUTH_SMILE_LEFT, MOUTH_SMILE_RIGHT, mood.smile + 0.1f + 0.1f * wave(2));
    ShapeEyes(frame, mood, 0.1f + 0.1f * wave(3), blinks);
    TurnHead(frame, {wave(3), 2.5f * wave(2), mood.tilt + 3 * wave(1)});
  }
  return frames;
}

std::string EncodeFaceClip(const FaceFrames& frames) {
  Zuvo::Proto::BlendFrame clip;
  for (const BlendShapeData& frame : frames) {
    Zuvo::Proto::BlendShapeData& record = *clip.add_frames();
    record.set_time(frame.MeshTime);
    for (int i = 0; i < 16; ++i) record.add_trans(frame.Trans[i % 4][i / 4]);
    for (const float weight : frame.BlendShapeValues) record.add_shapedata(weight);
  }
  return clip.SerializeAsString();
}

}  // namespace tools
