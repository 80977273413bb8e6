#pragma once

#include <array>
#include <optional>

#include "nimbra/props/track/LaneButtons.h"
#include "nimbra/sound/SoundHandle.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class EndlessStrip;

// The mascot runs alone down the middle of the track, and changes lanes for hurdles. All that it
// names but the ground are its children, and the middle of the track is its origin.
class HurdleRun final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<EndlessStrip> Ground;
  Ref<SceneObject> Zibbo;  // at his feet
  Ref<SkeletonView> ZibboSpine;

  Routine ZibboMoveToPos(std::optional<Lane> lane);  // none: the middle
  // A hurdle comes up that lane. Unless he has `dodged` it, he cries and falls over it.
  Routine ObstacleMove(Lane lane, bool dodged);

  // The line comes with the ground, or within so many seconds; then the ground stands still.
  Routine BringEndLine(std::optional<float> seconds = {});
  Routine CrossEndLine();  // there he strikes his pose

 private:
  void OnDisable() override;

  float ZibboSpeed = 500, ObstacleSpeed = 500;
  RefArray<SceneObject, 2> SelectPos;  // of the lanes
  Ref<SceneObject> Obstacle, DownPos, UpPos;
  Ref<SceneObject> EndLine, StartRect, EndRect, EndZibbo;
  SoundHandle verdict_, crash_;
};

}  // namespace nimbra
