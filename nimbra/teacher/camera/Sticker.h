#pragma once

#include <string>

#include "nimbra/Engine.h"

namespace nimbra {

// Follows a point of the child's face in the camera view. One of its units is about the face's
// width, so without a face it has no size.
class Sticker final : public Component {
 public:
  enum class STICKER_POS { HEAD, EYES, FACE, NOSE, MOUTH };

  void Describe(Fields& fields) override;

  std::string StickerName;
  STICKER_POS StickPoint = STICKER_POS::HEAD;
  float MyScale = 1;
  Vec3 RotateOffset{0};
  bool LockRotate = false;  // does not turn with the head

  void ShowMe(float displayTime);
  void HideMe();
  bool IsShowing() const { return isShowing_; }

 private:
  void OnUpdate() override;
  void FollowFace();

  float displayTime_ = 0;
  bool isShowing_ = false;
};

}  // namespace nimbra
