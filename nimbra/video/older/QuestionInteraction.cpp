/*
 * Asks for one of two pictures by a spoken word. Init draws the side of the right word and fills
 * words_, HintFinish plays that word and counts down, and a tap arrives through the ChooseImage
 * operation. They share _hasChoose, which ends the countdown, keeps TimeUp from running and lets
 * only the first tap count until Init clears it.
 */
#include "nimbra/video/older/QuestionInteraction.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/draw/Image.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"

namespace nimbra {

void QuestionInteraction::Describe(Fields& fields) {
  VideoInteractionBase::Describe(fields);
  fields("WordText", WordText)("Pictures", Pictures)("CheckAnimation", CheckAnimation);
  fields("RightIcon", RightIcon)("WrongIcon", WrongIcon);
  fields.Operation<int>("ChooseImage", [this](int index) { ChooseImage(index); });
}

bool QuestionInteraction::Init() {
  if (Words().size() < 2) return false;
  const std::string& answer = interactionInfo->InteractionAnswerWord;
  WordText->SetText(answer);
  _hasChoose = false;
  _rightIndex = RandomInt(0, 2);
  words_[_rightIndex] = answer;
  // The other side must not repeat the answer. With the words cat and dog, the answer dog leaves
  // cat; the answer cat, or one that is neither, leaves dog.
  words_[1 - _rightIndex] = Words()[Words()[1] == answer ? 0 : 1];
  for (const int side : {0, 1}) {
    ShowPicture(Pictures[side], words_[side]);
    RightIcon[side]->SetActive(false);
    WrongIcon[side]->SetActive(false);
    CheckAnimation[side]->object->SetActive(false);
  }
  return true;
}

Routine QuestionInteraction::HintFinish() {
  StartTime = UserDataManager::TimeStamp();
  // Not awaited, so the countdown already runs while the word is heard.
  StartRoutine(PlayWordAudio(words_[_rightIndex]));
  co_await CountDown(6, [this] { return _hasChoose; });
  if (!_hasChoose) TimeUp();
}

// Either side, if nobody could tell them apart.
bool QuestionInteraction::IsRight(int side) const {
  const std::string& word = words_.at(side);
  const std::string& answer = words_[_rightIndex];
  return ReadAlike(word, answer) || PictureOf(word) == PictureOf(answer);
}

void QuestionInteraction::ChooseImage(int index) {
  // The exchange sets the flag and returns its old value, so a second tap ends here and sends no
  // second result.
  if (std::exchange(_hasChoose, true)) return;
  const bool right = IsRight(index);
  // If the tapped side counts as right only because it is like the answer, the answer's own word
  // is sent, so that both texts agree.
  UserDataManager::S().SendQuestionSubject(words_[right ? _rightIndex : index], words_[_rightIndex],
                                           StartTime);
  HideCountDown();
  (right ? RightIcon : WrongIcon)[index]->SetActive(true);
  FlyStar(right ? 3 : 2);
  React(*CheckAnimation[index], right ? "Yes" : "No");
  ShareFeeling(right);
  if (right) video->PlayEffect();
  FinishAfter(2);
}

void QuestionInteraction::TimeUp() {
  UserDataManager::S().SendQuestionSubject("TimeOut", words_[_rightIndex], StartTime);
  FlyStar(2);
  // Shows the solution on both sides at once. Only the drawn side gets "Yes" here, even where
  // IsRight would accept either.
  for (const int side : {0, 1}) React(*CheckAnimation[side], side == _rightIndex ? "Yes" : "No");
  FinishAfter(2);
}

void QuestionInteraction::ListAnswers(Answers& answers) const {
  if (_hasChoose) return;
  for (const int side : {0, 1}) answers.Tap(Pictures[side]->object->Parent(), IsRight(side));
}

}  // namespace nimbra
