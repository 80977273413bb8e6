#include "nimbra/games/cards/FlipCardGame_LV.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/kit/memory/MemoryBoard.h"
#include "nimbra/games/kit/memory/MemoryCard.h"

namespace nimbra {
namespace {

constexpr float kLookSeconds = 0.5f;
constexpr float kBallAfter = 5;
constexpr int kPlaysWithHand = 6;

}  // namespace

void FlipCardGame_LV::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("Board", Board);
}

void FlipCardGame_LV::OnInit() {
  FitToScreen(this, [this] {
    const Vec2 room = Vec2(1, 0.9f) * object->Size();
    Board->object->SetLocalScale(ScaleToFit(Board->object->Size(), room));
  });
  HasLead = HandBudget{LeadKey, kPlaysWithHand}.Spend();
  Orderlist = Shuffle(GetCurrentStateWordsIndex());
  EndUnless(MemoryBoard::kFewestWords, "word", Orderlist.size(), Spoken::BothSentences);

  Board->Join(*this);
  Board->TurnedUp.Add(this, [this] { StopHand(); });
  Board->PairTried.Add(this, [this](bool matched) { ReactTo(matched); });
  GameModule::OnInit();
}

// The board comes in with its cards open.
void FlipCardGame_LV::OnStartSentenceFinish() {
  Board->Deal(Orderlist, false);
  Tell(Board->LetBallPeep(kBallAfter));
  GameModule::OnStartSentenceFinish();
}

Routine FlipCardGame_LV::Story() {
  co_await Seconds(kLookSeconds);
  RoutineHandle turn;
  for (MemoryCard* card : Board->Cards()) turn = Board->StartHide(*card);
  co_await turn;
  co_await Board->Introduce();
  if (HasLead) TapHandOn(Board->Cards().front()->object);

  co_await Until([this] { return Board->PairsLeft() == 0; });
  co_await TeacherQuiet();
  co_await Board->Celebrate();
  co_await Board->PutAway();
  PlayFinale(Board->object);
}

}  // namespace nimbra
