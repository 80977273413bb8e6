#pragma once

#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class Performer;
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

  Ref<Performer> Body;
  Ref<SkeletonView> Figure;

 private:
  void OnLateUpdate() override;
  void OnDisable() override;
  void StandIn(SkeletonView& inside);
  Routine Play(float seconds);
  Vec2 PlaceInCard() const;
  float ScaleInCard() const;

  Ref<SkeletonView> inside_;  // can't be seen meanwhile
};

}  // namespace nimbra
