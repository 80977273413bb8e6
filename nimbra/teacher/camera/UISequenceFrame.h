#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// A flip book: shows one of its objects at a time. `IsStartPlay` brings it in and takes it away.
class UISequenceFrame final : public Component {
 public:
  void Describe(Fields& fields) override;

  Refs<SceneObject> FrameObject;
  float FrameInterval = 0.1f;
  bool IngoreTimeScale = false;
  bool IsStartPlay = false;
  bool play = false;
  Event<float> BG_Move;  // how far it has come in, 0..1: `BG_Move="Back.SetProgress"`
  float moveTime = 0.3f;

  void Reset();

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Flip();
  void Move();
  void ShowOnly(int frame);

  int currentFrame_ = 0;
  float currentTime_ = 0;
  float recordMoveTime_ = 0;
  bool movedIn_ = false;
};

}  // namespace nimbra
