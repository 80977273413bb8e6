#include "nimbra/games/cards/FlipCardGameModule.h"

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/kit/memory/OverGameManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

constexpr float kTitleAfter = 1;
constexpr float kIdleSentenceAfter = 2;

}  // namespace

void FlipCardGameModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("PuzzleSlot", PuzzleSlot);
  fields.Operation("OnHintBtnClick", [this] { OnHintBtnClick(); });
  fields.Operation("NoSuccessAnimoji", [this] { NoActionAnimoji(); });
  fields.Operation("OnePiceErrorAnimoji", [this] { Answer(false); });
}

void FlipCardGameModule::OnInit() {
  TotalStar = 3;
  GameModule::OnInit();
  EndUnless(MemoryBoard::kFewestWords, "word", LessonContent().GetWordsCount(),
            Spoken::BothSentences);
  WaitWhileAway();
}

void FlipCardGameModule::StartLesson() {
  GameModule::StartLesson();
  TurnOverGame = OverGameManager::Make(PuzzleSlot);
  TurnOverGame->Init(*this, *this);

  FitToScreen(this, [this] {
    const Vec2 room = PuzzleSlot->Size() * Vec2(1, OnPad() ? 0.75f : 0.85f);
    TurnOverGame->object->SetLocalScale(ScaleToFit(TurnOverGame->object->Child(0)->Size(), room));
  });
}

void FlipCardGameModule::OnStartSentenceFinish() {
  if (LessonText) Delay(kTitleAfter, [this] { ShowSoftly(PlateOf(*LessonText->object), true); });
  GameModule::OnStartSentenceFinish();
}

// The board is dealt while it slides in.
void FlipCardGameModule::ContentFadeIn() {
  GameModule::ContentFadeIn();
  StartRoutine(IdleSentence());
  SetPuzzle();
}

void FlipCardGameModule::SetPuzzle() { TurnOverGame->GetWords(); }

Routine FlipCardGameModule::Story() {
  IfAway({.goesOn = true});  // it waits only after its two sentences
  playing_ = true;
  const RoutineHandle talk = Tell(KeepTalking());
  co_await Until([this] { return !playing_; });
  talk.Stop();
  if (LessonText) ShowSoftly(PlateOf(*LessonText->object), false);
  co_await TurnOverGame->PutAway();
  PlayFinale(PuzzleSlot);
}

// Whatever she has said, an idle sentence follows; none is ever called off.
Routine FlipCardGameModule::KeepTalking() {
  for (;;) {
    co_await Until([this] { return IsTeacherSpeaking() || comments_; });
    co_await TeacherQuiet();
    comments_ = false;
    StartRoutine(IdleSentence());
  }
}

// Zibbo explains the game first.
Routine FlipCardGameModule::IdleSentence() {
  co_await Seconds(kIdleSentenceAfter);
  co_await Until([this] { return TurnOverGame->Introduced(); });
  if (IsIdle()) SetTeacherAnimoji("idle_sentence");
}

// There is nothing to look for while Zibbo cheers for a whole board.
bool FlipCardGameModule::IsIdle() const {
  return playing_ && !comments_ && TurnOverGame->PairsLeft() > 0;
}

void FlipCardGameModule::Answer(bool found) {
  if (!playing_) return;
  comments_ = true;
  ReactTo(found);
}

void FlipCardGameModule::NoActionAnimoji() {
  if (IsIdle()) OnHintBtnClick();
}

void FlipCardGameModule::OnHintBtnClick() {
  if (!playing_) return;
  comments_ = true;
  SetTeacherAnimoji("feedback_help");
}

}  // namespace nimbra
