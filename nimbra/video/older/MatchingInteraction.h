#pragma once

#include "nimbra/video/older/CardsInteraction.h"

namespace nimbra {

// The child drags two words below their pictures.
class MatchingInteraction : public CardsInteraction {
 public:
  MatchingInteraction() : CardsInteraction("MatchingSubject") {}
  void Describe(Fields& fields) override;

  void GotoRightPosition(ExerciseCard& card) const;  // over to the other slot

 private:
  bool Init() override;
  Routine HintFinish() override { return PlayFor(10); }
  void Done() override;
  void TimeUp() override;

  Ref<Image> LeftImage, RightImage;
  Ref<SceneObject> LeftPositionObj, RightPositionObj;
  Ref<ExerciseCard> LeftItem, RightItem;
};

}  // namespace nimbra
