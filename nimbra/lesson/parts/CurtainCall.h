#pragma once

#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class WordPicture;

// A word's figure that has left its card: it hops onto the floor, bows to the child, and is back
// inside after so many seconds. Nobody waits for it, and a still picture stays as it is.
//
//   const Turn praise = React();
//   CurtainCall::Of(*picture, praise.seconds);
//   co_await praise;
class CurtainCall final : public Component {
 public:
  static void Of(WordPicture& picture, float seconds);

  void Describe(Fields& fields) override;

  Ref<SceneObject> Shadow;  // on the floor, where it lands
  Ref<SceneObject> Body;    // hops; its place is where the feet are
  Ref<SceneObject> Waist;   // bends
  Ref<SkeletonView> Figure;

 private:
  void OnLateUpdate() override;
  void OnDisable() override;
  void StandIn(SkeletonView& inside);
  Routine Play(float seconds);
  Routine Bow();
  float ScaleInCard() const;
  void Fly(float share);  // 0: in the card; 1: on the floor

  Ref<SkeletonView> inside_;  // can't be seen meanwhile
  Vec2 feet_;                 // in the figure's units
  float scale_ = 1;           // on the floor
};

}  // namespace nimbra
