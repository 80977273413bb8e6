/*
 * Plays up to four drawn pages as puzzles on one board, which is used again for each of them.
 * OnInit draws the pages and makes the board, ContentFadeIn puts the first picture on it, and
 * Story then takes the pages in order. Hints and the child's return are passed on to the board,
 * whose two timers start over after the rule is repeated.
 */
#include "nimbra/games/puzzle/PuzzleGameModule.h"

#include "engine/draw/Dissolve.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/games/kit/PageAsking.h"

namespace nimbra {
namespace {

constexpr size_t ShoudHasCount = 4;

}  // namespace

void PuzzleGameModule::Describe(Fields& fields) {
  PuzzleHost::Describe(fields);
  fields("Room", Room);
}

void PuzzleGameModule::OnInit() {
  pages_ = DrawPages(PagePool({.coversInRange = true}), ShoudHasCount);
  EndUnless(1, "page besides the cover", pages_.size(), Spoken::BothSentences);
  board_ = Room->MakeBoard(*this, "UI/RectPuzzle01_3")->Get<PuzzleBoard>();
  board_->Init(*this);
  acting_ = board_->object->FindBelow<ActingPage>();
  PuzzleHost::OnInit();
}

void PuzzleGameModule::ContentFadeIn() {
  Show(pages_.front());
  PuzzleHost::ContentFadeIn();
}

void PuzzleGameModule::Show(int page) {
  Dissolve(board_->object);
  board_->SetPuzzle(PictureOf(page));
  acting_->Clear();
}

Routine PuzzleGameModule::Story() {
  co_await Room->IntroduceGame(this);
  for (size_t round = 0; round < pages_.size(); ++round) {
    const int page = pages_[round];
    SayPage(page);
    // The first picture is already up from ContentFadeIn. Without Watch in that round, reminders
    // begin only once an interjection has ended.
    if (round > 0) {
      Show(page);
      Watch();
    }
    co_await board_->Play();

    // An interjection still running would call Watch at its end and bring the reminders back
    // during the acting.
    StopWatching();
    acting_->Begin(page);
    // Of three pages, rounds 0 and 1 are read again here, while round 2 gets the effect instead.
    if (round + 1 < pages_.size()) {
      co_await SayPage(page);
    } else {
      Room->EffectGo->SetActive(true);
    }
    co_await SetTeacherAnimoji("part_ending");
  }
  Room->Celebrate(*this);
  PlayFinale();
  co_await PlayCheer(0.5f);
  co_await Seconds(0.5f);
}

void PuzzleGameModule::OnHintBtnClick() {
  if (!board_->IsOpen()) return;
  Interject(SetTeacherAnimoji("feedback_help"));
  board_->OnHintBtnClick();
}

void PuzzleGameModule::OnUserBack() {
  PuzzleHost::OnUserBack();
  Tell(Welcome());
}

Routine PuzzleGameModule::Welcome() {
  co_await FaceHasFindSentence();
  // Taking and clearing the flag in one step makes one request repeat the rule once.
  if (!std::exchange(_isWaitingClicking, false)) co_return;
  co_await CoroutineSentence("session_rule");
  IsInPause = false;
  board_->OnUserBack();
}

}  // namespace nimbra
