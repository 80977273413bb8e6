/*
 * Answers what a recorded face clip shows at a given time. The constructor fixes the frames and
 * the length, GetFrame picks a frame by time, and Weight and HeadTurn turn that frame into mesh
 * weights and a rotation.
 */
#include "nimbra/teacher/face/AnimojiClip.h"

#include <algorithm>
#include <stdexcept>

namespace nimbra {
namespace {

// Runs while the constructor initialises Length, so it needs Frames to be declared, and thus
// filled, before Length.
float LengthOf(const FaceFrames& frames) {
  if (frames.empty()) throw std::runtime_error("the clip has no frames");
  return frames.back().MeshTime;
}

}  // namespace

// clang-format off
const std::array<float, BlendShapeData::MAX_INDEX> AnimojiClip::BS_SCALE = {
    3.0f, 1.0f, 0.8f, 1.0f, 1.0f,   0.5f, 0.3f, 1.0f, 0.5f, 0.3f,
    1.0f, 2.5f, 1.2f, 1.0f, 1.0f,   0.8f, 1.0f, 3.0f, 1.0f, 0.8f,
    1.0f, 0.5f, 0.6f, 1.0f, 1.0f,   8.0f, 0.0f, 0.3f, 1.2f, 1.0f,
    0.3f, 3.5f, 0.2f, 1.0f, 1.0f,   0.0f, 0.5f, 1.0f, 1.0f, 1.0f,
    0.5f, 0.3f, 2.0f, 1.0f, 1.0f,   1.0f, 0.5f, 0.2f, 1.0f, 2.5f,
    1.0f};
// clang-format on

AnimojiClip::AnimojiClip(FaceFrames frames, bool adjust, bool looping)
    : Frames(std::move(frames)), Length(LengthOf(Frames)), Adjuest(adjust), IsLooping(looping) {}

const BlendShapeData& AnimojiClip::GetFrame(float time) const {
  if (IsFinished(time)) return Frames.back();
  // Starting at the second frame keeps std::prev valid: a time before the first frame still gives
  // frame 0. With frames at 0, 0.03 and 0.07, time 0.05 gives the second. The search needs
  // ascending MeshTimes.
  return *std::prev(std::ranges::upper_bound(Frames.begin() + 1, Frames.end(), time, {},
                                             &BlendShapeData::MeshTime));
}

float AnimojiClip::Weight(const BlendShapeData& frame, int shape) const {
  const float weight = frame.BlendShapeValues[shape] * 100 * (Adjuest ? BS_SCALE[shape] : 1);
  return weight > 0 ? std::min(weight, 100.0f) : 0;  // what is no number counts as 0
}

std::optional<engine::Quat> AnimojiClip::HeadTurn(const BlendShapeData& frame) {
  const auto m = [&frame](int row, int column) { return frame.Trans[column][row]; };
  const float w = std::sqrt(1 + m(0, 0) + m(1, 1) + m(2, 2)) / 2;
  const float d = 8 * w;  // twice the usual, which halves the turn
  // For a 90 degree turn w is 0.707 and the axis part 0.354, about 53 degrees once normalised.
  const engine::Quat turn(w, (m(2, 1) - m(1, 2)) / d, (m(0, 2) - m(2, 0)) / d,
                          (m(1, 0) - m(0, 1)) / d);
  // A trace of -1 or less makes w zero or NaN, and the division then gives no finite result.
  if (!std::isfinite(glm::dot(turn, turn))) return {};
  return turn;
}

}  // namespace nimbra
