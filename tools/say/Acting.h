#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "nimbra/teacher/face/BlendShapeData.h"
#include "tools/voice/Speech.h"

namespace tools {

// How a face is held, whatever it says.
struct Mood {
  float smile = 0;
  float cheeks = 0;      // smiling eyes
  float brows = 0;       // raised
  float innerBrows = 0;  // sympathy
  float tilt = 0;        // of the head, in degrees

  // "kind", "happy", "curious" or "sorry".
  static std::optional<Mood> Named(std::string_view name);
};

// The face of somebody who says `text`. It lasts a little longer than the voice.
nimbra::FaceFrames Act(const Speech& speech, std::string_view text, const Mood& mood);
// The face of somebody who listens. It ends as it begins.
nimbra::FaceFrames Rest(float seconds, const Mood& mood);

std::string EncodeFaceClip(const nimbra::FaceFrames& frames);

}  // namespace tools
