/*
 * Runs a listening game in which each chosen word gets a turn of five bubbles, three with the word
 * and two with another. The bubbles are launched, the word is spoken, the labels appear, and the
 * turn waits until the third right one is popped. Presses arrive in TouchBreak, which shares
 * `touchCount`, `correctWord` and the list of bubbles with the story and ends the wait with a
 * move. A popped bubble leaves the list at once, but is counted only when its star or cross has
 * landed.
 */
#include "nimbra/games/arcade/BubbleTouchGameModule.h"

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/motion/Physics2D.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/arcade/Bubble.h"
#include "nimbra/games/arcade/BubbleCounter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/Audible.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/props/ShowAnew.h"

namespace nimbra {
namespace {

constexpr int kRightBubbles = 3;
constexpr int kOtherBubbles = 2;
constexpr int kStarsPerTurn = 3;
constexpr IdleHelp kIdleHelp{.remind = 4};
constexpr float kPhysicsStep = 0.025f;
constexpr float kIdlePhysicsStep = 1;

// How a turn's last pop has left the teacher.
enum LastPop { kSheWasSpeaking, kSheReadsIt };

}  // namespace

void BubbleTouchGameModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("ZibboRect", ZibboRect)("_zibboSpine", _zibboSpine)("speed", speed)("Book", Book);
  fields("bubble", bubble)("BubbleRoot", BubbleRoot)("BubblePos", BubblePos)("center", center);
  fields("StarCounter", StarCounter)("ErrorCounter", ErrorCounter)("School", School);
}

void BubbleTouchGameModule::OnInit() {
  GameModule::OnInit();
  // Fine steps for the time of the game; StopModule sets the idle step of 1.
  Service<Physics2D>().fixedStep = kPhysicsStep;
  allIndexs = Audible(WordPool({.emptyRangeIsAll = true}));
  if (AvailablePages.empty())
    std::erase_if(allIndexs, [](int word) { return LessonContent().IsSkipWord(word); });
  Require(1, "word", allIndexs.size());

  FitToScreen(this, {Book, ZibboRect}, [this] {
    if (!OnPad()) return;
    ZibboRect->SetLocalScale(1.5f);
    Book->SetLocalScale(0.8f);
    Shift(Book, {-147, 51, 0});
  });
}

void BubbleTouchGameModule::StopModule() {
  GameModule::StopModule();
  Service<Physics2D>().fixedStep = kIdlePhysicsStep;
}

// --- The story ---

Routine BubbleTouchGameModule::Story() {
  ShowAnew(*School);
  co_await ZibboMove();
  for (int turn = 0; turn < std::ssize(allIndexs); ++turn) {
    ReportPageStart(turn);
    theIndex = allIndexs[turn];
    // Set before the launch, which puts it on three of the bubbles.
    correctWord = NameOf(theIndex);
    co_await LanuchBubble(OtherWord(turn));
    co_await SayWord(theIndex);
    co_await ShowWords();
    co_await WaitForPops();

    co_await ReactTo(true);
    LessonStars::S().FlyStar(kStarsPerTurn);
    ShowAnew(*School);
    co_await Seconds(1);
    // Those still in the list were never popped, as TouchBreak takes out the others.
    for (Bubble* left : std::exchange(bubbles, {})) left->Break();
  }
  _zibboSpine->Play("fankui", true);
  co_await PlayCheer(0.5f);
}

Routine BubbleTouchGameModule::ZibboMove() {
  // The way runs from home towards the origin. Home must not lie straight above or below it, since
  // the division by `heading.x` needs some width.
  const Vec3 home = ZibboRect->LocalPosition(), heading = -glm::normalize(home);
  const auto onItsWay = [=](float share) {
    const Vec3 start = home - Vec3(0, OnPad() ? 84 : 0, 0);
    // At share 1 the x is 0, or 107 on a pad: off a pad, a home at (-600, -300) ends at (0, 0).
    return start + heading * (share * ((OnPad() ? 107 : 0) - start.x) / heading.x);
  };

  _zibboSpine->Play("chuxian", true);
  co_await Over(glm::distance(onItsWay(0), onItsWay(1)) / speed,
                [&](float share) { ZibboRect->SetLocalPosition(onItsWay(share)); });
  // The path is captured by value, so that the callback does not depend on this routine's frame.
  FitToScreen(this, [this, onItsWay] { ZibboRect->SetLocalPosition(onItsWay(1)); });
  co_await _zibboSpine->PlayThenLoop("Stop", "Idle");
}

// That of another turn; the lesson's first when there is none that reads otherwise.
std::string BubbleTouchGameModule::OtherWord(int turn) const {
  const int asked = allIndexs[turn];
  const std::vector<int> drawn = WrongOnes(asked, ApartByEar(asked, allIndexs), 1, WordsReadAlike);
  // The draw may be empty or still read like the asked word, so both are checked.
  if (!drawn.empty() && !WordsReadAlike(drawn.front(), asked)) return NameOf(drawn.front());
  return NameOf(WrongFirst(asked, LessonContent().GetAllWordIndex(), WordsReadAlike, 1).front());
}

bool BubbleTouchGameModule::IsRight(const Bubble& any) const {
  return any.Word() == correctWord || ReadAlike(any.Word(), correctWord);
}

Routine BubbleTouchGameModule::LanuchBubble(std::string otherWord) {
  std::vector<std::string> words(kRightBubbles, correctWord);
  words.insert(words.end(), kOtherBubbles, otherWord);
  _zibboSpine->PlayThenLoop("chuibaobao", "Idle");
  co_await Seconds(0.6f);
  PlaySound("BubbleGame/BGM_dcpp01", 0.375f);
  co_await Seconds(0.9f);

  for (const std::string& word : Shuffle(words)) {
    // Turned by up to 10 degrees from the diagonal, they leave at 35 to 45 degrees. As the vector
    // is about 1.41 long, the speed is 2.8 to 4.2.
    const Vec3 direction = FromEuler({0, 0, RandomInt(-10, 0)}) * Vec3(1, 1, 0);
    CreateBubble(word, Vec2(direction) * RandomFloat(2, 3));
    co_await Seconds(0.1f + RandomFloat(0, 0.2f));
  }
}

void BubbleTouchGameModule::CreateBubble(const std::string& word, Vec2 velocity) {
  SceneObject* copy = bubble->Clone(&*BubbleRoot);
  copy->SetPosition(BubblePos->Position());
  copy->SetActive(true);
  bubbles.push_back(copy->Get<Bubble>());
  bubbles.back()->SetWord(word, velocity, *center);
  PlaySound("BubbleGame/BGM_maopao", 0.2f);
}

Routine BubbleTouchGameModule::ShowWords() {
  for (Bubble* each : bubbles) {
    each->Active(each == bubbles.front());
    co_await Seconds(0.1f);
  }
}

// --- While the child pops ---

Routine BubbleTouchGameModule::WaitForPops() {
  touchCount = 0;
  led_ = nullptr;
  for (Bubble* each : bubbles) {
    each->Ontouch = {this, [this](Bubble* touched) { TouchBreak(*touched); }};
    // The hand leads only for word 0, whichever turn that is, and to the first bubble with exactly
    // that text.
    if (theIndex == 0 && !led_ && each->Word() == correctWord) led_ = each;
  }
  if (led_) TapHandOn(led_->topRoot);

  co_await WaitForMove(
      {.after = kIdleHelp, .heldWhileSheSpeaks = true, .remind = [this] { SayWord(theIndex); }});
  // If the last pop made her read the word, she is heard out; if she was speaking already, the
  // turn goes on at once.
  if (Move() == kSheReadsIt) co_await TeacherQuiet();
}

void BubbleTouchGameModule::TouchBreak(Bubble& touched) {
  if (!TakesMoves()) return;
  const bool right = IsRight(touched);
  if (right) {
    // Asked before SayWord, which would make her speak.
    const bool silent = !IsTeacherSpeaking();
    if (silent) {
      SayWord(theIndex);
      RestartIdleClock();
    }
    if (++touchCount == kRightBubbles) MakeMove(silent ? kSheReadsIt : kSheWasSpeaking);
  }
  UserDataManager::S().SendBubbleGameResult(right ? correctWord : touched.Word(), correctWord);

  if (led_ == &touched) StopHand();
  // Has to leave the list before it breaks, since the flight ends by destroying it and the list
  // holds bare pointers.
  std::erase(bubbles, &touched);
  touched.Break(right, *(right ? StarCounter : ErrorCounter)->object,
                {this, [this, right] { AddNum(right); }});
}

void BubbleTouchGameModule::AddNum(bool right) {
  if (!right) return ErrorCounter->Add();
  StarCounter->Add();
  EffectManager::S().PlayEffect("Puzzle_1", StarCounter->object, Vec3(0));
  TotalStar = StarCounter->Count();
}

void BubbleTouchGameModule::ListAnswers(Answers& answers) const {
  if (!TakesMoves()) return;
  // The bubbles still in the list are marked right or wrong by the same test as a press.
  for (const Bubble* each : bubbles) answers.Tap(each->object, IsRight(*each));
}

}  // namespace nimbra
