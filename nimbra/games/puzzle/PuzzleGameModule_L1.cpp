/*
 * Plays up to four pages as swapping puzzles on one jigsaw, with the hand leading the first of
 * them while its budget lasts. For each page Story shows the picture, has it read over its cuts,
 * scatters the pieces and waits until all are home, then acts the page out and reads it again. The
 * waiting rests on CameHome, which OnInit ties to MakeMove, so a piece that comes home counts as a
 * move and a wrong drop does not.
 */
#include "nimbra/games/puzzle/PuzzleGameModule_L1.h"

#include "engine/draw/Dissolve.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/games/kit/PageAsking.h"

namespace nimbra {
namespace {

constexpr size_t kRounds = 4;
constexpr Jigsaw::Pace kScramble{.seconds = 0.3f};

}  // namespace

void PuzzleGameModule_L1::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("Room", Room);
}

void PuzzleGameModule_L1::OnInit() {
  pages_ = DrawPages(PagePool({.coversInRange = true}), kRounds);
  EndUnless(1, "page besides the cover", pages_.size(), Spoken::BothSentences);
  HasLead = HandBudget{"PuzzleGame_LV1", 6}.Spend();

  ThePuzzle = Room->MakeBoard(*this, "LessonModule/Puzzle/Four")->FindBelow<Jigsaw>();
  ThePuzzle->Cut();
  acting_ = ThePuzzle->object->FindBelow<ActingPage>();
  ThePuzzle->KeepPiecesWithin(object);
  for (JigsawPiece* piece : ThePuzzle->Pieces) piece->DropsWhenCutOff = true;
  ThePuzzle->CameHome.Add(this, [this] { MakeMove(); });
  ThePuzzle->Dropped.Add(this, ReportDrop);
  GameModule::OnInit();
}

void PuzzleGameModule_L1::ContentFadeIn() {
  Show(pages_.front());
  GameModule::ContentFadeIn();
}

void PuzzleGameModule_L1::Show(int page) {
  ThePuzzle->Show(PictureOf(page));
  acting_->Clear();
}

Routine PuzzleGameModule_L1::Story() {
  co_await Room->IntroduceGame(this);
  // Held by reference, since the last page is recognised below by its address in pages_. A copy
  // would never match.
  for (const int& page : pages_) {
    Dissolve(ThePuzzle->object);
    Show(page);
    // The cuts are shown for as long as the reading lasts, so the routine is stopped by hand
    // afterwards.
    const RoutineHandle show = Tell(ThePuzzle->ShowCuts());
    co_await SayPage(page);
    show.Stop();
    // The exchange clears HasLead, so just the first picture is guided.
    co_await (std::exchange(HasLead, false) ? PlayGuided() : PlayAlone());
    acting_->Begin(page);
    &page == &pages_.back() ? Room->EffectGo->SetActive(true) : Room->Rejoice();
    co_await SayPage(page);
  }
  Room->Celebrate(*this);
  PlayFinale();
  co_await PlayCheer(0.5f);
  co_await Seconds(0.5f);
}

Routine PuzzleGameModule_L1::PlayGuided() {
  // Neighbours change places: slots 0 and 1 hold each other's pieces, and so do 2 and 3. One swap
  // therefore brings two pieces home, and the two guided swaps take the count from 0 to 2 and from
  // 2 to 4.
  co_await ThePuzzle->Scatter({1, 0, 3, 2}, kScramble);
  co_await GuideSwap(2);
  // Awaited, so that the hand does not start on the next pair while she is still praising.
  co_await Praise();
  co_await GuideSwap(0);
}

// Only that slot and the next are open.
Routine PuzzleGameModule_L1::GuideSwap(int slot) {
  // The slot after this one must exist, so with four slots the argument can be 2 at most.
  ThePuzzle->OpenSlot(slot);
  ThePuzzle->OpenSlot(slot + 1);
  SlideHand(ThePuzzle->Slots[slot]->object, ThePuzzle->Slots[slot + 1]->object);
  // The other hand may hold the second piece for a while.
  for (const int both = ThePuzzle->PiecesHome() + 2; ThePuzzle->PiecesHome() < both;)
    co_await WaitForMove();
}

Routine PuzzleGameModule_L1::PlayAlone() {
  co_await ThePuzzle->Scatter(Jigsaw::NoneAtHome(ThePuzzle->Count()), kScramble);
  ThePuzzle->Open();
  // No piece starts at home, so a first move is needed in any case. The move that completes the
  // picture leaves the loop without Praise, because Story answers that one itself.
  for (co_await WaitForMove(); !ThePuzzle->IsWhole(); co_await WaitForMove()) Praise();
}

Turn PuzzleGameModule_L1::Praise() {
  Room->Rejoice();
  return ReactTo(true);
}

}  // namespace nimbra
