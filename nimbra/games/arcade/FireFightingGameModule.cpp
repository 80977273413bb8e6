#include "nimbra/games/arcade/FireFightingGameModule.h"

#include "engine/core/Fields.h"
#include "engine/core/InTurn.h"
#include "engine/ui/Button.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/Audible.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/props/PointingHand.h"
#include "nimbra/props/fire/AnswerButtons.h"
#include "nimbra/props/fire/FireFightingUI.h"

namespace nimbra {
namespace {

constexpr int kButtons = 3;
// The answer comes as soon as the sixth repetition, with the third hand, is over.
constexpr IdleHelp kIdleHelp{.remind = 4, .showHand = 8, .answer = 24.1f};

}  // namespace

void FireFightingGameModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("UIS", UIS)("GameNum", GameNum);
}

void FireFightingGameModule::OnInit() {
  GameModule::OnInit();
  allIndexList = LessonContent().GetAllWordIndex();
  EndUnless(kButtons, "word", allIndexList.size(), Spoken::StartSentence);
  EndUnless(1, "word with a recording", Audible(allIndexList).size(), Spoken::StartSentence);
  UIS->Init();
  UIS->ButtonPanel->Clicked.Add(this, [this](int button) { MakeMove(button); });
}

Routine FireFightingGameModule::Story() {
  co_await UIS->StartMove();
  const std::vector<int> words = DrawDistinct(Audible(allIndexList), GameNum);
  for (int turn = 0; turn < GameNum; ++turn) {
    DealIndex(InTurn(words, turn));
    co_await SayWord(CurrentIndex);
    PlaySound("ZiboRun_GameSound/BT01", 0.2f);
    Tell(UIS->ButtonPanel->SlideIn());
    co_await FindRightButton();

    co_await ReactTo(true);
    co_await UIS->WaterShow();
    co_await UIS->ButtonBack();
  }
  UIS->FireWork->SetActive(true);
  co_await PlayCheer(0.2f);
  co_await Seconds(0.5f);
}

void FireFightingGameModule::DealIndex(int word) {
  CurrentIndex = word;
  words_ =
      WrongOnes(word, ApartByEar(word, allIndexList, kButtons - 1), kButtons - 1, WordsReadAlike);
  rightButton_ = RandomInt(0, kButtons);
  words_.insert(words_.begin() + rightButton_, word);
  std::vector<std::string> names;
  for (const int shown : words_) names.push_back(NameOf(shown));
  UIS->SetContent(names);
}

bool FireFightingGameModule::IsRight(int button) const {
  return WordsReadAlike(words_.at(button), CurrentIndex);
}

// The next press is taken while she still reacts to a wrong one.
Routine FireFightingGameModule::FindRightButton() {
  const Ref hand = UIS->ButtonPanel->At(rightButton_).object->FindBelow<PointingHand>();
  for (;;) {
    co_await WaitForMove({.after = kIdleHelp,
                          .heldWhileSheSpeaks = true,
                          .remind = [this] { SayWord(CurrentIndex); },
                          .showHand = [hand] { hand->ShowLead(); },
                          .answer = [this] { MakeMove(rightButton_); }});
    hand->StopLead();
    UIS->ClickButon(*Move(), IsRight(*Move()));
    if (IsRight(*Move())) co_return;
    ReactTo(false);
  }
}

void FireFightingGameModule::ListAnswers(Answers& answers) const {
  if (!TakesMoves()) return;
  for (int index = 0; index < kButtons; ++index) {
    const Button& button = UIS->ButtonPanel->At(index);
    if (button.interactable) answers.Tap(button.object, IsRight(index));
  }
}

}  // namespace nimbra
