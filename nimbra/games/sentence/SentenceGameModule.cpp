/*
 * Adds to the shared sentence game a choice of pages by score and range, a hand that shows the
 * first drag, and reports of pages and drops. `NextPage` must show the page first, because that
 * deals the pieces which the invitation and the hand point to.
 */
#include "nimbra/games/sentence/SentenceGameModule.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/kit/LowScores.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr float kHandAfter = 3;
constexpr float kSwell = 1.35f, kSwellSeconds = 0.7f;

}  // namespace

void SentenceGameModule::Describe(Fields& fields) {
  SentenceGame::Describe(fields);
  fields("Author", Optional(Author));
}

void SentenceGameModule::StartLesson() {
  SceneObject* page = Deal->object->Parent();
  FitToScreen(this, [this, page = Ref(page)] {
    // A page 1200 wide and a board 1000 wide give a scale of 1.2.
    Deal->object->SetLocalScale(page->Size().x / Deal->object->Size().x);
  });
  SentenceGame::StartLesson();
}

void SentenceGameModule::OnStartSentenceFinish() {
  if (Author) Author->SetText(LessonData->course_name());
  SentenceGame::OnStartSentenceFinish();
}

std::vector<int> SentenceGameModule::ChooseIndexes(std::vector<float> scores) {
  const int count = scores.size();
  // The remainder keeps the indexes within the scores: two scores give 0, 1, 0, and a single one
  // gives page 1 three times.
  if (HasTooFewScores(scores, kPages) && count > 0) return {0, 1 % count, 2 % count};
  LoadAvailablePagesRangeUnSort();
  // With fewer than three pages in the range, the pages go in book order, and `ChoosePages` takes
  // the first three it can use.
  if (std::ssize(AvailablePages) < kPages) return Indexes(scores.size());
  return BackSmallScoreIndex(scores, AvailablePages);
}

void SentenceGameModule::NextPage(int page) {
  ReportPageStart(page);
  ShowPage(page, PictureOf(page));
  const AroundWord& piece = *Ref(Deal->LeadWord());  // without one there is nothing to do
  InviteToPiece();
  // The invitation is set up before this check, so a page without the hand still has it.
  if (!HandBudget{"WordGame", 1, 3}.Spend()) return;
  // The piece still lies on its slot, so the hand shows the slot, and the piece then hops there.
  SlideHand(piece.object, piece.ResoultTarget, kHandAfter);
}

// What the sentence says comes closer for a moment.
void SentenceGameModule::OnPuzzleDone() {
  for (SceneObject* frame : BgObject->Children()) {
    if (!frame->IsActive()) continue;
    Tween::Scale(frame, frame->LocalScale() * kSwell, kSwellSeconds)
        .With(Ease::InOutSine)
        .PingPong(2);
  }
}

void SentenceGameModule::OnDrop(const AroundWord& piece, bool right) {
  // Wrong drops are reported too, with `right` false.
  UserDataManager::S().SendSentenceGame(piece.ThisT->GetText(), piece.StartTime, piece.EndTime,
                                        right);
}

}  // namespace nimbra
