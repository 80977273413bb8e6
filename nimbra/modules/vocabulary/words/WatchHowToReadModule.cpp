/*
 * Shows each word on the card, has it read, spelt and read slowly, and then swaps the card for the
 * picture. The module sets the pace, while the card animates by itself, so the waits in Story()
 * have to match the card's times. The card's drawing is used without a test: this module needs a
 * card that has one.
 */
#include "nimbra/modules/vocabulary/words/WatchHowToReadModule.h"

#include "engine/core/Fields.h"
#include "nimbra/modules/vocabulary/spelling/WordSpellingUtil.h"
#include "nimbra/modules/vocabulary/words/CardAnim.h"
#include "nimbra/modules/vocabulary/words/Sketch.h"
#include "nimbra/props/TurnPageGuildArea.h"

namespace nimbra {

void WatchHowToReadModule::Describe(Fields& fields) {
  WatchingModule::Describe(fields);
  fields("cardAnim", _cardAnim);
}

void WatchHowToReadModule::OnInit() {
  WatchingModule::OnInit();
  GuildArea->OnTouchAction = {this, [this] { TurnPage(); }};
  LoadAvailablePagesRange();
  if (Require(1, "word", AvailableWords().size()))
    _cardAnim->Drawing->Show(AvailableWords().front());
  _cardAnim->SetTextVisible(false);
}

Routine WatchHowToReadModule::ZibboSpeak() { return ZibboSays("MonsterSound/ListenIt"); }

void WatchHowToReadModule::ContentFadeIn() {
  WatchingModule::ContentFadeIn();
  _cardAnim->ShowText();
}

Routine WatchHowToReadModule::Story() {
  for (const int word : AvailableWords()) {
    co_await ReadAndSpell(word);
    _cardAnim->ShowImage();
    // Slightly longer than the 1 s of ShowImage(), so that the page doesn't turn during it.
    co_await Seconds(1.1);
    co_await AnimateAndTurnPage();
  }
  CloseWords();
}

Routine WatchHowToReadModule::ReadAndSpell(int word) {
  ShowWord(word);
  _cardAnim->SetText(NameOf(word));
  _cardAnim->Drawing->Show(word);
  _cardAnim->SetTextVisible(true);
  // After SetText(), as the card is fitted to the word it holds.
  _cardAnim->ShowText();
  SlideIn(ContentGO);
  co_await Seconds(0.5);
  _cardAnim->ShowProgress();
  co_await SayWord(word);
  // The card is handed over as the one whose letters light up.
  co_await WordSpellingUtil::SpellPhonemes(this, word, _cardAnim.Get());

  _cardAnim->SetProgressZero();
  co_await Seconds(1);
  // Kept before it is awaited, because the bar needs its length and has to run along with the
  // voice.
  const Turn slowly = SayWordSlowly(word);
  _cardAnim->TweenProgress(slowly.seconds);
  co_await slowly;
}

}  // namespace nimbra
