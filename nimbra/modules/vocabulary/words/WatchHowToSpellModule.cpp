/*
 * Plays the available words one after the other: the card slides in, the teacher says the word, it
 * is spelled out on the word animation and said again, and then the base class animates the card
 * and sends it off. A touch calls TurnPage, which cuts short the wait in AnimateAndTurnPage. When
 * the words run out, CloseWords ends the story.
 */
#include "nimbra/modules/vocabulary/words/WatchHowToSpellModule.h"

#include "engine/core/Fields.h"
#include "nimbra/lesson/parts/WordAnim.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/modules/vocabulary/spelling/LabelSpelling.h"
#include "nimbra/props/TurnPageGuildArea.h"

namespace nimbra {

void WatchHowToSpellModule::Describe(Fields& fields) {
  WatchingModule::Describe(fields);
  fields("wordAnim", _wordAnim);
}

void WatchHowToSpellModule::OnInit() {
  WatchingModule::OnInit();
  // Makes PlayWordAnimation start the curtain call as well.
  bows_ = true;
  GuildArea->OnTouchAction = {this, [this] { TurnPage(); }};
  if (Require(1, "word", AvailableWords().size())) CartoonPicture->ShowStill(0);
  _wordAnim->SetAlpha(0);
  _wordAnim->Under = WordText;
}

Routine WatchHowToSpellModule::Story() {
  for (const int word : AvailableWords()) {
    ShowLivelyWord(word);
    _wordAnim->SetText(NameOf(word));
    SlideIn(ContentGO);
    co_await TeacherRead();
    // A phrase skips the letters and is spelled by phonemes alone.
    if (!LabelSpelling::IsPhrase(word)) co_await LabelSpelling::ByLetters(this, word, _wordAnim);
    co_await LabelSpelling::ByPhonemes(this, word, _wordAnim);
    co_await TeacherRead();
    _wordAnim->HideWord();
    co_await Seconds(0.5);
    co_await AnimateAndTurnPage();
  }
  CloseWords();
}

Routine WatchHowToSpellModule::TeacherRead() {
  co_await Seconds(0.5);
  co_await SayWord(CurrentWord);
}

}  // namespace nimbra
