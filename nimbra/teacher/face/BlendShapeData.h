/*
 * Holds one frame of a face recording: a weight for each face shape, its time and the head's
 * matrix. The enum, the names and the weights share one index, which is also how clips number
 * their shapes. The clip readers fill frames by that index, and the driver uses the names to find
 * the same shapes in a mesh.
 */
#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

namespace nimbra {

// The shapes of a face, in the order of a clip's weights.
// clang-format off
enum FaceShape {
  // The numbers come from position alone: CHEEK_SQUINT_LEFT is 0, JAW_OPEN 19 and
  // EYE_LOOK_UP_RIGHT 50. Inserting or moving an entry would shift the others against kNames, the
  // gains in AnimojiClip and the recorded clips.
  CHEEK_SQUINT_LEFT, EYE_WIDE_RIGHT, MOUTH_LOWER_DOWN_LEFT, EYE_LOOK_DOWN_RIGHT, EYE_BLINK_RIGHT,
  MOUTH_DIMPLE_RIGHT, BROW_INNER_UP, EYE_LOOK_IN_LEFT, MOUTH_PRESS_LEFT, MOUTH_STRETCH_RIGHT,
  BROW_DOWN_LEFT, MOYTH_FUNNEL, NOSE_SNEER_LEFT, EYE_LOOK_OUT_LEFT, EYE_LOOK_IN_RIGHT,
  MOUTH_LOWER_DOWN_RIGHT, BROW_OUTER_UP_RIGHT, CHEEK_SQUINT_RIGHT, MOUTH_LEFT, JAW_OPEN,
  EYE_BLINK_LEFT, MOUTH_PRESS_RIGHT, JAW_FORWARD, CHEEK_PUFF, JAW_RIGHT,
  MOUTH_SHRUG_LOWER, EYE_SQUINT_LEFT, MOUTH_FROWN_LEFT, NOSE_SNEER_RIGHT, EYE_LOOK_OUT_RIGHT,
  MOUTH_STRETCH_LEFT, MOUTH_ROLL_LOWER, MOUTH_UPPER_UP_RIGHT, MOUTH_SHRUG_UPPER, EYE_LOOL_DOW_LEFT,
  EYE_SQUINT_RIGHT, MOUTH_SMILE_LEFT, EYE_WIDE_LEFT, MOUTH_CLOSE, JAW_LEFT,
  MOUTH_DIMPLE_LEFT, MOUTH_FROWN_RIGHT, MOUTH_PUCKER, MOUTH_RIGHT, BROW_DOWN_RIGHT,
  EYE_LOOK_UP_LEFT, MOUTH_SMILE_RIGHT, MOUTH_UPPER_UP_LEFT, BROW_OUTER_UP_LEFT, MOUTH_ROOL_UPPER,
  EYE_LOOK_UP_RIGHT
};

// One frame of a face clip.
struct BlendShapeData {
  // One more than the last FaceShape. It must grow together with the enum, the names and the
  // gains.
  static constexpr int MAX_INDEX = 51;
  // These strings, not the enumerators, are appended to a mesh's prefix to look up its shapes, so
  // their spelling has to match the mesh.
  static constexpr std::array<std::string_view, MAX_INDEX> kNames = {
  "cheekSquintLeft", "eyeWideRight", "mouthLowerDownLeft", "eyeLookDownRight", "eyeBlinkRight",
  "mouthDimpleRight", "browInnerUp", "eyeLookInLeft", "mouthPressLeft", "mouthStretchRight",
  "browDownLeft", "mouthFunnel", "noseSneerLeft", "eyeLookOutLeft", "eyeLookInRight",
  "mouthLowerDownRight", "browOuterUpRight", "cheekSquintRight", "mouthLeft", "jawOpen",
  "eyeBlinkLeft", "mouthPressRight", "jawForward", "cheekPuff", "jawRight",
  "mouthShrugLower", "eyeSquintLeft", "mouthFrownLeft", "noseSneerRight", "eyeLookOutRight",
  "mouthStretchLeft", "mouthRollLower", "mouthUpperUpRight", "mouthShrugUpper", "eyeLookDownLeft",
  "eyeSquintRight", "mouthSmileLeft", "eyeWideLeft", "mouthClose", "jawLeft",
  "mouthDimpleLeft", "mouthFrownRight", "mouthPucker", "mouthRight", "browDownRight",
  "eyeLookUpLeft", "mouthSmileRight", "mouthUpperUpLeft", "browOuterUpLeft", "mouthRollUpper",
  "eyeLookUpRight"};
  // clang-format on

  static constexpr bool IsShape(int index) { return index >= 0 && index < MAX_INDEX; }
  // An index outside 0..50 gives "jawOpen" instead of reading past the table.
  static constexpr std::string_view GetBlendShapeName(int index) {
    return kNames[IsShape(index) ? index : JAW_OPEN];
  }

  // An index that names no shape reads as 0 and takes nothing.
  float Get(int index) const { return IsShape(index) ? BlendShapeValues[index] : 0; }
  // The JSON reader relies on this check: it passes -1 for a key that is no number.
  void Set(int index, float weight) {
    if (IsShape(index)) BlendShapeValues[index] = weight;
  }

  // Starts at zero, so a shape that a clip leaves out stays at rest.
  std::array<float, MAX_INDEX> BlendShapeValues{};  // nominally 0..1
  double Timestamp = 0;                             // as a JSON clip gives it
  // AnimojiClip searches by this value and takes the last frame's as the clip's length.
  float MeshTime = 0;                               // seconds from the clip's first frame
  // Indexed by column first, then row.
  engine::Mat4 Trans{1};                            // the head's pose
};

using FaceFrames = std::vector<BlendShapeData>;

}  // namespace nimbra
