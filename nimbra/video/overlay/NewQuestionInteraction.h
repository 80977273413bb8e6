#pragma once

#include <vector>

#include "nimbra/video/overlay/NewVideoInteractionBase.h"

namespace nimbra {

// The child taps the right one of some picture cards, and may try as often as she likes.
class NewQuestionInteraction : public NewVideoInteractionBase {
 public:
  NewQuestionInteraction() : NewVideoInteractionBase("VideoQuestionSubject", 2) {}
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

  void ChooseAnswer(int index);

 private:
  void Init() override;
  void RunOutOfTime() override;
  void OnDisable() override;
  void Dim(size_t card, bool dim);

  // One of each for a card.
  Refs<SceneObject> Bg3Image, Right3Image;
  Refs<Image> Option3Image;
  int _rightAnswer = 0;
};

}  // namespace nimbra
