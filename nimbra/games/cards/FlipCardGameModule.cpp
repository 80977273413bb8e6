#include "nimbra/games/cards/FlipCardGameModule.h"

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/kit/memory/OverGameManager.h"
#include "nimbra/learner/UserDataManager.h"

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
  EndUnless(OverGameManager::HasEnoughWords(), Spoken::BothSentences);
  WaitWhileAway({{.step = Draging, .goesOn = true}, {.step = Hint, .goesOn = true}});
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
  if (LessonText) Delay(kTitleAfter, [this] { LessonText->object->Parent()->SetActive(true); });
  GameModule::OnStartSentenceFinish();
}

// The board is dealt while it slides in.
void FlipCardGameModule::ContentFadeIn() {
  GameModule::ContentFadeIn();
  Delay(kIdleSentenceAfter, [this] { IdleSentence(); });
  SetPuzzle();
}

void FlipCardGameModule::SetPuzzle() { TurnOverGame->GetWords(); }

Routine FlipCardGameModule::Story() {
  const RoutineHandle talk = Tell(KeepTalking());
  co_await Until([this] { return !IsPlaying(); });
  talk.Stop();
  EnterStep(EndSentence);
}

// Whatever she has said, an idle sentence follows; none is ever called off.
Routine FlipCardGameModule::KeepTalking() {
  for (;;) {
    co_await Until([this] { return IsTeacherSpeaking() || CurrentStep == Hint; });
    co_await TeacherQuiet();
    if (CurrentStep == Hint) EnterStep(Draging);
    Delay(kIdleSentenceAfter, [this] { IdleSentence(); });
  }
}

void FlipCardGameModule::IdleSentence() {
  if (CurrentStep == Draging) SetTeacherAnimoji("idle_sentence");
}

void FlipCardGameModule::Answer(bool found) {
  if (!IsPlaying()) return;
  EnterStep(Hint);
  ReactTo(found);
}

void FlipCardGameModule::NoActionAnimoji() {
  if (CurrentStep == Draging) OnHintBtnClick();
}

void FlipCardGameModule::OnHintBtnClick() {
  if (!IsPlaying()) return;
  EnterStep(Hint);
  SetTeacherAnimoji("feedback_help");
}

}  // namespace nimbra
