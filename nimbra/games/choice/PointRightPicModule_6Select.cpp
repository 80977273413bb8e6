/*
 * Leads the child through one hunt after another for today's words in shuffled order: deal
 * pictures, bring the panel in, wait for two right taps, reward them and slide the panel away. The
 * cards are made once and dealt anew for each word. A tap reaches the story as a card's index,
 * through MakeMove. Turning and pointing run beside the story, which keeps their handles and stops
 * them.
 */
#include "nimbra/games/choice/PointRightPicModule_6Select.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Palette.h"
#include "nimbra/games/choice/SelectPicItem.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/props/LineAnimationCurve.h"
#include "nimbra/props/MovePart_UI.h"
#include "nimbra/props/PointingHand.h"

namespace nimbra {
namespace {

constexpr int kWordsInRound = 3;
constexpr float kLapSeconds = 30;
constexpr float kRepeatAfter = 8;
constexpr float kLeaderAfter = 10;
constexpr float kFadeSeconds = 0.5f;
// Shorter than the 3 seconds that Reward still waits after starting ClearTheTop, so the wheel is
// at rest before the story goes on.
constexpr float kRestSeconds = 2;
constexpr float kKnobPitch = 60;  // degrees

int StarsFor(int wrongTaps) { return wrongTaps == 0 ? 3 : wrongTaps <= 2 ? 2 : 1; }

}  // namespace

void PointRightPicModule_6Select::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("movePanel", movePanel)("TheItem", TheItem)("Ferris", Ferris)("Wheel", Wheel);
  fields("LineCurve", LineCurve)("CardCurve", CardCurve)("Word", Word)("Hand", Hand);
  fields("FirstBg", FirstBg);
  fields("HasEndingCardAnim", HasEndingCardAnim);
  fields.Operation("WordClick", [this] { wordTapped_ = true; });
}

void PointRightPicModule_6Select::OnInit() {
  GameModule::OnInit();
  const int words = LessonContent().GetWordsCount();
  EndUnless(1, "word", words, Spoken::BothSentences);
  allUI = object->FindAllBelow<MovePart_UI>();
  for (MovePart_UI* part : allUI) part->SetProgress(0);
  LineCurve->ResetLoop();
  CreatIteam(2 * std::min(words, kWordsInRound));

  FitToScreen(this, [this] {
    const float scale = ScaleToFit(movePanel->Size(), 0.96f * object->Size());
    movePanel->SetLocalScale(scale);
    Ferris->SetLocalScale(scale);
  });
}

// Card i starts at i / count of the loop, so six cards lie a sixth apart, and ClearTheTop counts
// on this even spacing. A lesson with two words gets four cards.
void PointRightPicModule_6Select::CreatIteam(int count) {
  for (int i = 0; i < count; ++i) {
    const auto card = TheItem->Clone(TheItem->Parent())->Get<SelectPicItem>();
    card->Init(static_cast<float>(i) / count, *LineCurve);
    card->Tapped.Add(this, [this, i] { MakeMove(i); });
    _allItems.push_back(card);
  }
}

// --- The story ---

Routine PointRightPicModule_6Select::Story() {
  const std::vector<int> words = Shuffle(LessonContent().GetTodayWordIndex());
  for (const int word : words) {
    DealCurrentIndex(word);
    co_await ShowCard();
    co_await FindBoth();
    const bool staysOn = !HasEndingCardAnim && word == words.back();
    co_await Reward(staysOn);
    if (!staysOn) co_await SlideOut();
  }
  if (!HasEndingCardAnim) co_return;
  HideContentGO();
  ShowWordCardOnModulesEnding(false);
}

// The other words are always the lesson's first, but for those that nobody could tell from it.
void PointRightPicModule_6Select::DealCurrentIndex(int word) {
  _currentIndex = word;
  std::vector<int> words = LessonContent().GetAllWordIndex();
  std::erase(words, word);
  const auto alike = [](int one, int other) {
    return WordsLookAlike(one, other) || PhotosAreTwins(one, other);
  };
  // Half as many words as cards are needed, less the asked one: six cards take two others. The
  // asked word then goes in front, so i / 2 gives it cards 0 and 1 and the next word 2 and 3, the
  // odd one of each pair being the photo.
  words = WrongFirst(word, words, alike, _allItems.size() / 2 - 1);
  words.insert(words.begin(), word);

  const Refs<SelectPicItem> cards = Shuffle(_allItems);
  for (size_t i = 0; i < cards.size(); ++i) {
    const bool photo = i % 2 == 1;
    const bool isRight = (photo ? PhotosAreTwins : WordsAreTwins)(words[i / 2], word);
    cards[i]->SetPicture(words[i / 2], photo, isRight);
  }
  Word->SetText(NameOf(word));
  ReportWord(word);
}

Routine PointRightPicModule_6Select::ShowCard() {
  // The wheel turns on, until a knob is at its top again.
  const float angle = Wheel->LocalEuler().z;
  // Rounds down to a multiple of 60, so 200 goes to 180. The angle falls here as it does in
  // TurnWheel, so the wheel keeps its direction.
  const float top = kKnobPitch * std::floor(angle / kKnobPitch);
  co_await Over(1, [&](float share) {
    for (size_t i = 1; i < allUI.size(); ++i) allUI[i]->SetProgress(share);
    Wheel->SetLocalEuler({0, 0, Lerp(angle, top, share)});
  });
  allUI.at(0)->SetProgress(1);
  co_await NextFrame();
  co_await SayWordSlowly(_currentIndex);
  co_await Seconds(0.3f);

  // Must follow the turn above, since MoveCards takes the wheel's angle at its start as the zero
  // of the ride.
  moving_ = Tell(MoveCards());
  leaderCor = Tell(LeaderShow());
  for (SelectPicItem* card : _allItems) {
    Tell(card->Show(CardCurve));
    co_await Seconds(0.2f);
  }
  // The cards were started one after another without waiting for them, so the last one decides
  // when the search may begin.
  co_await Until([this] { return _allItems.back()->CanClick; });
}

Routine PointRightPicModule_6Select::FindBoth() {
  clickErrorTime = 0;
  Completion reaction;
  for (int found = 0; found < 2;) {
    // Each pass hands over a fresh RepeatWord, whose 8 seconds begin anew. After the first find it
    // also gets the reaction to wait for, so the word isn't spoken over it.
    HelpWith(RepeatWord(std::exchange(reaction, {})));
    co_await WaitForMove();
    StopLeader();
    leaderCor = Tell(LeaderShow());

    SelectPicItem& card = *_allItems[*Move()];
    card.ShowResult();
    if (!card.IsRight) {
      ++clickErrorTime;
      co_await Seconds(SelectPicItem::kShakeSeconds);
      continue;
    }
    PlaySound("PointRightPic/learnword_success", 0.2f);
    if (++found > 1) continue;
    for (Graphic* image : FirstBg->FindAllBelow<Graphic>())
      Tween::Tint(image, COLOR_CONST::Transparent, kFadeSeconds).With(Ease::Linear);
    reaction = ReactTo(true);
  }
  StopLeader();
}

Routine PointRightPicModule_6Select::Reward(bool last) {
  co_await Tween::Tint(Word, kBlack, kFadeSeconds).With(Ease::Linear);
  for (SelectPicItem* card : _allItems) card->Hide();
  co_await Seconds(SelectPicItem::kHideSeconds);
  // The cards keep riding while they hide. The ride must end before ClearTheTop starts, or both
  // would set the same positions.
  moving_.Stop();
  if (last) Tell(ClearTheTop());
  LessonStars::S().FlyStar(StarsFor(clickErrorTime));
  co_await Seconds(1.5f);
  const int effect = EffectManager::S().PlayEffect("win_cfx", object->Position(), 1);
  co_await Seconds(1.5f);
  EffectManager::S().StopEffect(effect);
}

Routine PointRightPicModule_6Select::SlideOut() {
  co_await Tween::MoveLocal(movePanel, {-object->Size().x, 0, 0}, 0.5f).With(Ease::Linear);
  // The resets happen while the panel is out of sight, and it moves back last, with no wait in
  // between.
  for (MovePart_UI* part : allUI) part->SetProgress(0);
  for (SelectPicItem* card : _allItems) card->ResetState();
  movePanel->SetLocalPosition(Vec3(0));
}

// --- Beside it ---

Routine PointRightPicModule_6Select::MoveCards() {
  wheelAngle_ = Wheel->LocalEuler().z;
  // Laps come from the time since the start, not from adding up frames, so slow frames cause no
  // drift: 7.5 seconds are 0.25 laps. The loop has no end of its own and runs until moving_ is
  // stopped.
  for (const double start = Now().time;; co_await NextFrame())
    TurnWheel((Now().time - start) / kLapSeconds);
}

void PointRightPicModule_6Select::TurnWheel(float laps) {
  laps_ = laps;
  for (SelectPicItem* card : _allItems) card->SetPosition(laps);
  Wheel->SetLocalEuler({0, 0, wheelAngle_ - 360 * laps});
}

// The last two pictures come to rest low on the wheel or at its sides, for somebody rides on top.
Routine PointRightPicModule_6Select::ClearTheTop() {
  // Needs two found cards, whose middle it brings half way round the loop. Cards 0 and 5 of six
  // are 5 apart, more than half, so their near middle lies across the seam: 2.5 / 6 + 0.5 = 0.917.
  // With laps_ at 0.25, 0.5 - 0.917 - 0.25 is -0.667, which remainder turns into 0.333, the
  // shorter way round.
  const auto isFound = [](const SelectPicItem* card) { return card->IsFound(); };
  const auto first = std::ranges::find_if(_allItems, isFound);
  const auto second = std::find_if(first + 1, _allItems.end(), isFound);
  const float from = std::distance(_allItems.begin(), first), apart = std::distance(first, second);
  const float count = std::ssize(_allItems);
  const float between = (from + apart / 2) / count + (2 * apart > count ? 0.5f : 0);
  const float way = std::remainder(0.5f - between - laps_, 1.0f);
  co_await Over(kRestSeconds, [this, start = laps_, way](float share) {
    TurnWheel(start + way * Eased(Ease::InOutSine, share));
  });
}

// A tap on the word has it said at once, unless she is still speaking.
Routine PointRightPicModule_6Select::RepeatWord(Completion after) {
  co_await after;
  for (;;) {
    // Cleared before each wait, so a tap made while she was speaking doesn't set off another
    // repeat.
    wordTapped_ = false;
    co_await UntilOrAfter(kRepeatAfter, [this] { return wordTapped_; });
    co_await SayWordSlowly(_currentIndex);
  }
}

Routine PointRightPicModule_6Select::LeaderShow() {
  for (;;) {
    co_await Seconds(kLeaderAfter);
    co_await Hand->ShowLead();
  }
}

void PointRightPicModule_6Select::StopLeader() {
  leaderCor.Stop();
  // The routine may be stopped in the middle of ShowLead, so the hand is told to stop as well.
  Hand->StopLead();
}

void PointRightPicModule_6Select::ListAnswers(Answers& answers) const {
  if (!TakesMoves()) return;
  for (const SelectPicItem* card : _allItems)
    if (card->CanClick) answers.Tap(card->object, card->IsRight);
}

}  // namespace nimbra
