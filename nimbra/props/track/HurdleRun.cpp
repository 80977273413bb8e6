/*
 * Moves a runner, a hurdle and a finishing line by setting their local positions, while the ground
 * has a speed of its own. Each move is a routine that ends with its path, so a caller can await
 * them in turn. BringEndLine comes before CrossEndLine, which swaps the runner for his pose.
 */
#include "nimbra/props/track/HurdleRun.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/props/EndlessStrip.h"
#include "nimbra/props/track/RunAt.h"

namespace nimbra {
namespace {

constexpr float kTripsAt = 15;  // before the hurdle is level with his feet
constexpr float kVolume = 0.2f;

}  // namespace

void HurdleRun::Describe(Fields& fields) {
  fields("Ground", Ground)("Zibbo", Zibbo)("ZibboSpine", ZibboSpine)("SelectPos", SelectPos);
  fields("ZibboSpeed", ZibboSpeed)("ObstacleSpeed", ObstacleSpeed);
  fields("Obstacle", Obstacle)("DownPos", DownPos)("UpPos", UpPos);
  fields("EndLine", EndLine)("StartRect", StartRect)("EndRect", EndRect)("EndZibbo", EndZibbo);
}

void HurdleRun::OnDisable() {
  verdict_.Stop();
  crash_.Stop();
}

Routine HurdleRun::ZibboMoveToPos(std::optional<Lane> lane) {
  return RunAt(ZibboSpeed, Zibbo,
               lane ? SelectPos[static_cast<int>(*lane)]->LocalPosition() : Vec3(0));
}

Routine HurdleRun::ObstacleMove(Lane lane, bool dodged) {
  // The verdict sounds, and the crying starts, before the hurdle sets out.
  verdict_ = SoundHandle::Play(
      dodged ? "ZiboRun_GameSound/BGM_jl_huanhu" : "ZiboRun_GameSound/BGM_jl_NO", kVolume);
  if (!dodged) ZibboSpine->Play("run_cry", true);

  const Vec3 level = SelectPos[static_cast<int>(lane)]->LocalPosition();
  Obstacle->SetLocalPosition({level.x, DownPos->LocalPosition().y, 0});
  Obstacle->SetActive(true);
  Obstacle->MoveToLast();
  // The hurdle starts at the height of DownPos; with the lane's mark at y = -200 this leg ends at
  // -215.
  co_await RunToHeight(ObstacleSpeed, Obstacle, level.y - kTripsAt);

  // The hurdle was put last before; now he is, and so stands in front of it.
  Zibbo->MoveToLast();
  if (!dodged) {
    crash_ = SoundHandle::Play("AlphabetSound/BGN_zxt_zhuangche", kVolume);
    ZibboSpine->PlayThenLoop("fall", "run");
  }
  co_await RunToHeight(ObstacleSpeed, Obstacle, UpPos->LocalPosition().y);
  Obstacle->SetActive(false);
}

Routine HurdleRun::BringEndLine(std::optional<float> seconds) {
  EndLine->SetLocalPosition(StartRect->LocalPosition());
  EndLine->SetActive(true);
  if (seconds) {
    co_await Tween::MoveLocal(EndLine, EndRect->LocalPosition(), *seconds);
  } else {
    // The line keeps pace with the ground, whose speed is read once at the start and must not be 0
    // here, since the distance is divided by it.
    co_await RunAt(Ground->Speed, EndLine, EndRect->LocalPosition());
  }
  StandAt(*EndLine, *EndRect);
  Ground->Speed = 0;
}

Routine HurdleRun::CrossEndLine() {
  co_await RunToHeight(ZibboSpeed, Zibbo, EndRect->LocalPosition().y);
  Zibbo->SetActive(false);
  EndZibbo->SetActive(true);
}

}  // namespace nimbra
