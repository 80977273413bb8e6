#pragma once

#include <optional>

#include "nimbra/teacher/face/BlendShapeData.h"

namespace nimbra {

// A face clip: recorded frames, shown as they are and never blended with each other.
class AnimojiClip {
 public:
  // How much stronger or weaker each shape is shown when the gains are on.
  static const std::array<float, BlendShapeData::MAX_INDEX> BS_SCALE;

  // Throws when there is no frame.
  explicit AnimojiClip(FaceFrames frames, bool adjust = false, bool looping = false);

  // The frame that shows at `time`; the last one when the clip has run out.
  const BlendShapeData& GetFrame(float time) const;
  bool IsFinished(float time) const { return !(time < Length); }

  // What a frame asks of a shape, 0..100.
  float Weight(const BlendShapeData& frame, int shape) const;
  // About half the turn that a frame has recorded; nothing when its matrix names no turn.
  static std::optional<engine::Quat> HeadTurn(const BlendShapeData& frame);

  const FaceFrames Frames;
  const float Length;
  const bool Adjuest;    // apply `BS_SCALE`
  const bool IsLooping;  // a mark only: no clip repeats by itself
};

}  // namespace nimbra
