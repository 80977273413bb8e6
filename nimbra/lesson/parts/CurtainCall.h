#pragma once

#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
class Text;
}  // namespace engine

namespace nimbra {

class Performer;
class WordPicture;

// A word's figure that has left its card: it hops onto the floor, bows to the child, and is back
// inside after so many seconds. Nobody waits for it, and a still picture stays as it is. So does a
// letter. If the word is written on the card, it stays in view: the figure lands beside it, or if
// it is too broad for that, above it.
//
//   const Turn praise = React();
//   CurtainCall::Of(*picture, praise.seconds, WordText);
//   co_await praise;
class CurtainCall final : public Component {
 public:
  static void Of(WordPicture& picture, float seconds, const Text* word = nullptr);

  void Describe(Fields& fields) override;

  Ref<Performer> Body;
  Ref<SkeletonView> Figure;

 private:
  void OnLateUpdate() override;
  void OnDisable() override;
  Vec2 StandIn(SkeletonView& inside);  // how large it is
  bool StandBeside(const Text& word, Vec2 size);
  Routine Play(float seconds);
  Vec2 PlaceInCard() const;
  float ScaleInCard() const;

  Ref<SkeletonView> inside_;  // can't be seen meanwhile
};

}  // namespace nimbra
