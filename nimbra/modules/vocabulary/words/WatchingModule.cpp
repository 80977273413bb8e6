/*
 * Gives lessons without questions their touch reactions and their page turn. A press makes the
 * visible card nod and the shown friends cheer, whatever the story is doing, but the page turns
 * only while _nextPage is true. AnimateAndTurnPage raises that flag once the word's animation has
 * played, and TurnPage or the time limit ends the wait. The guide made in OnStartSentenceFinish is
 * stopped there as well.
 */
#include "nimbra/modules/vocabulary/words/WatchingModule.h"

#include "engine/core/Fields.h"
#include "nimbra/lesson/parts/LivelyFriend.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/props/GameLead.h"
#include "nimbra/props/TurnPageGuildArea.h"

namespace nimbra {
namespace {

constexpr float kSecondsUntilItLeaves = 3;
constexpr float kNodScale = 1.05f;
constexpr float kNodSeconds = 0.25f;

}  // namespace

void WatchingModule::Describe(Fields& fields) {
  WordPictureModule::Describe(fields);
  fields("GuildArea", GuildArea)("StartTrans", StartTrans)("EndTrans", EndTrans);
  fields("ContentGO", ContentGO);
}

void WatchingModule::OnInit() {
  WordPictureModule::OnInit();
  GuildArea->OnPointerDownAction = {this, [this] { AnswerTouch(); }};
}

void WatchingModule::AnswerTouch() {
  Nod(1);
  for (LivelyFriend* one : object->FindAllBelow<LivelyFriend>(Among::Shown)) one->Cheer();
}

void WatchingModule::ListAnswers(Answers& answers) const {
  if (_nextPage) answers.Stroke(GuildArea->object, {{300, 0}, {-300, 0}});
  if (CartoonImage_Rect->IsShown()) answers.TryOut(GuildArea->object);
}

void WatchingModule::Nod(int times) {
  // A running nod swallows further ones, so quick touches don't stack scale tweens on a card that
  // is already enlarged.
  if (nod_.Running()) return;
  SceneObject* card = MovedImage_Rect->IsShown() ? MovedImage_Rect : CartoonImage_Rect;
  nod_ = Tween::Scale(card, kNodScale, kNodSeconds).With(Ease::OutSine).PingPong(2 * times);
}

void WatchingModule::OnStartSentenceFinish() {
  // Made first, because AnimateAndTurnPage uses the guide without checking that it exists.
  _gameLead = GameLead::MakeSwipe(ContentGO, StartTrans, EndTrans);
  WordPictureModule::OnStartSentenceFinish();
}

void WatchingModule::ShowLivelyWord(int word) {
  ShowWord(word);
  CartoonPicture->Show(word);
  CartoonPicture->Loop();
}

Routine WatchingModule::AnimateAndTurnPage() {
  ResetMoveImage();
  co_await PlayWordAnimation();
  _nextPage = true;
  // It moves on without a word.
  MovedPicture->sounds = false;
  if (MovedPicture->IsAnimated()) MovedPicture->Loop();
  co_await UntilOrAfter(kSecondsUntilItLeaves, [this] { return !_nextPage; });
  // The moved card is used again for the next word, whose animation has to be heard.
  MovedPicture->sounds = true;
  MovedPicture->Hold();
  _nextPage = false;
  _gameLead->StopLead();
  co_await MovedImageOut();
  co_await LetCheer();
}

}  // namespace nimbra
