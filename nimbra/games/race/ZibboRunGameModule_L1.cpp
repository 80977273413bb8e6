/*
 * Asks a fixed number of words, each with a run past an obstacle, and then brings the runner over
 * an end line to the words that went right. Story holds the rounds and the finish as handles, so
 * that ZibboMoveOutDeal and CanContainEnd can stop them from outside. Either way it ends in
 * ListenAgain.
 */
#include "nimbra/games/race/ZibboRunGameModule_L1.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/props/track/HurdleRun.h"

namespace nimbra {
namespace {

constexpr int kRounds = 4;
constexpr int kPlaysWithHand = 5;
constexpr float kPadScale = 2.5f;
constexpr float kFirstRepeat = 4, kLaterRepeats = 3;
constexpr float kEndLineSeconds = 0.6f;
constexpr float kEndWait = 5;

}  // namespace

void ZibboRunGameModule_L1::Describe(Fields& fields) {
  RunningGame::Describe(fields);
  fields("ContentUI", ContentUI)("TestResult", TestResult);
  fields.Operation<int>("ClickRead", [this](int index) { ClickRead(index); });
  fields.Operation("ZibboMoveOutDeal", [this] { ZibboMoveOutDeal(); });
  fields.Operation("CanContainEnd", [this] { CanContainEnd(); });
}

void ZibboRunGameModule_L1::OnInit() {
  GameModule::OnInit();
  words_ = WordsOfCourse();
  const bool enough = std::ssize(words_) >= kRounds && !WordsToAsk().empty();
  EndUnless(kRounds, "word", words_.size(), Spoken::NoSentence);
  EndUnless(1, "word with a recording", WordsToAsk().size(), Spoken::NoSentence);
  BG_Parent->SetActive(enough);
  // Spend comes last, so a lesson with too few words doesn't use up one of the plays with help.
  HasLead = enough && HandBudget{"ZibboRun_L1", kPlaysWithHand}.Spend();
  FitToScreen(this, {ContentUI->Zibbo}, [this] {
    if (OnPad()) ContentUI->Zibbo->SetLocalScale(kPadScale);
  });
}

Routine ZibboRunGameModule_L1::Story() {
  rounds_ = Tell(PlayRounds());
  co_await rounds_;
  // canEnd is set if CanContainEnd cut the rounds short; then the finish never starts and the last
  // wait follows at once.
  if (!canEnd) finish_ = Tell(ZibboOut());
  co_await finish_;
  co_await ListenAgain(kEndWait);
}

Routine ZibboRunGameModule_L1::PlayRounds() {
  co_await ZibboStartDeal();
  for (const int word : DrawDistinct(WordsToAsk(), kRounds)) {
    SetButtonText(word);
    co_await AskFor(word);
    // The second try keeps the same lanes, as SetButtonText isn't called again. A word that is
    // right on either try counts, and one missed twice is left out.
    if (!Buttons->ChoiceIsRight()) co_await AskFor(word);
    if (Buttons->ChoiceIsRight()) rightWords_.push_back(word);
  }
}

void ZibboRunGameModule_L1::ZibboMoveOutDeal() {
  if (!rounds_.Running()) return;
  MakeMove();  // an open question takes its hand and its repeats along
  Buttons->Hide();
  rounds_.Stop();
}

void ZibboRunGameModule_L1::CanContainEnd() {
  // This must be read before the calls below, which stop the very routines it asks about. Once
  // both have ended, the call changes nothing.
  canEnd = rounds_.Running() || finish_.Running();
  ZibboMoveOutDeal();
  finish_.Stop();
}

Routine ZibboRunGameModule_L1::ZibboStartDeal() {
  co_await ContentUI->ZibboMoveToPos({});
  if (!HasLead) co_return;
  // The animation starts before the sound and is awaited after it, so they play together and the
  // longer one sets the pace.
  const Completion explained = ContentUI->ZibboSpine->PlayThenLoop("jieshao_02", "run");
  co_await PlaySound("ZiboRun_GameSound/BGM_zibboKP_stb", 0.5f);
  co_await explained;
}

void ZibboRunGameModule_L1::SetButtonText(int word) {
  const std::optional<int> other = BackOtherIndex(word);
  Buttons->DrawRightLane(other.has_value());
  Buttons->Right().Show(words_[word].Word);
  if (other) Buttons->Wrong().Show(words_[*other].Word);
}

Routine ZibboRunGameModule_L1::AskFor(int word) {
  co_await Say(word);
  co_await Buttons->Rise();
  // The exchange clears HasLead, so the hand appears for the first question alone. ZibboStartDeal
  // has read it by then.
  if (std::exchange(HasLead, false)) TapHandOn(Buttons->Right().object);
  HelpWith(Repeat(word, kFirstRepeat, kLaterRepeats));
  co_await WaitForLane();

  co_await ContentUI->ZibboMoveToPos(Buttons->Choice());
  Buttons->Hide();
  // The obstacle comes in the wrong lane, where he meets it if the choice was wrong.
  co_await ContentUI->ObstacleMove(Opposite(Buttons->RightLane), Buttons->ChoiceIsRight());
  co_await ContentUI->ZibboMoveToPos({});
}

Routine ZibboRunGameModule_L1::ZibboOut() {
  // Not awaited, so that the line comes in while he runs to cross it.
  Tell(ContentUI->BringEndLine(kEndLineSeconds));
  co_await ContentUI->CrossEndLine();
  for (size_t i = 0; i < rightWords_.size(); ++i) {
    Results[i]->Show(words_[rightWords_[i]].Word);
    OfferAgain(*Results[i], rightWords_[i]);
  }
  // Without a right word there are no cards to show, so their holder stays hidden, though the
  // cheer still plays.
  TestResult->SetActive(!rightWords_.empty());
  co_await PlayCheer(0.5f);
}

}  // namespace nimbra
