/*
 * Puts the right picture among the wrong ones and waits for the tap on it. Init settles its place
 * in _rightAnswer, by which the other methods tell the cards apart. A wrong tap only dims its
 * card; the right one pays, reports, sends the film to the end time and hides the exercise.
 */
#include "nimbra/video/overlay/NewQuestionInteraction.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"

namespace nimbra {

void NewQuestionInteraction::Describe(Fields& fields) {
  NewVideoInteractionBase::Describe(fields);
  fields("Bg3Image", Bg3Image)("Right3Image", Right3Image)("Option3Image", Option3Image);
  fields.Operation<int>("ChooseAnswer", [this](int index) { ChooseAnswer(index); });
}

void NewQuestionInteraction::Init() {
  std::vector<std::string> pictures = interactionInfo->InteractionOptionImageURl;
  std::erase(pictures, interactionInfo->InteractionAnswerImageURl);  // it would be as right
  _rightAnswer = pictures.empty() ? 0 : RandomInt(0, 2);
  pictures.insert(pictures.begin() + _rightAnswer, interactionInfo->InteractionAnswerImageURl);

  for (size_t card = 0; card < Bg3Image.size(); ++card) {
    // With three cards and two pictures the last card is hidden, and the loop leaves it otherwise
    // untouched.
    Bg3Image[card]->SetActive(card < pictures.size());
    if (card >= pictures.size()) continue;
    StartRoutine(GetImage(Option3Image[card], pictures[card]));
    Right3Image[card]->SetActive(false);
    Dim(card, false);
    // The cards are used again for each question. A swing stopped halfway leaves a scale between 1
    // and 1.05, so it is set back before the next one starts.
    Bg3Image[card]->SetLocalScale(1);
    Tween::Scale(Bg3Image[card], 1.05f, 1).With(Ease::InOutSine).PingPong();
  }
}

void NewQuestionInteraction::ChooseAnswer(int index) {
  if (InteractionIsEnd) return;
  if (index != _rightAnswer) return Dim(index, true);
  Right3Image[index]->SetActive(true);
  FlyStar(3);
  JumpToEndTime();
  HideMe(2);
  Report(kRight);
  for (SceneObject* card : Bg3Image) Tween::KillAll(card);
}

void NewQuestionInteraction::RunOutOfTime() {
  // The child who didn't find the card still sees which it was.
  Right3Image[_rightAnswer]->SetActive(true);
  NewVideoInteractionBase::RunOutOfTime();
}

void NewQuestionInteraction::OnDisable() {
  // ChooseAnswer stops the swinging only after a right tap; this covers an exercise that is
  // switched off without one.
  for (SceneObject* card : Bg3Image) Tween::KillAll(card);
}

void NewQuestionInteraction::Dim(size_t card, bool dim) {
  Bg3Image.at(card)->GetOrAdd<CanvasGroup>()->alpha = dim ? 0.5f : 1;
}

void NewQuestionInteraction::ListAnswers(Answers& answers) const {
  if (InteractionIsEnd) return;
  for (int card = 0; card < std::ssize(Bg3Image); ++card) {
    answers.Tap(Bg3Image[card], card == _rightAnswer);
  }
}

}  // namespace nimbra
