#include "nimbra/games/choice/PointRightPicModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/games/choice/RopeLift.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/AfterRule.h"
#include "nimbra/lesson/parts/Audible.h"
#include "nimbra/lesson/parts/CurtainCall.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/lesson/parts/IdleHelp.h"
#include "nimbra/lesson/parts/OptionCard.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

constexpr IdleHelp kIdleHelp{.remind = 8, .answer = 16};
// Whoever has tried gets all the time for the next tap: the stars that are left stay to be won.
constexpr IdleHelp kHelpAfterMistake{.remind = 8, .once = true};
constexpr float kRepeatAfter = 8;
constexpr float kRowShare = 0.74f, kMostGrown = 1.4f;  // of the width; of a card
constexpr float kBetweenCards = 1 / 30.0f;
constexpr float kNameSeconds = 0.6f;  // she needs them for the shortest word, after her praise

// The choices that are no slot.
constexpr int kNoCard = -1;  // a wrong answer by voice
constexpr int kGiven = -2;   // the answer is shown for no star

std::vector<int> WithoutSkipped(std::vector<int> words) {
  std::erase_if(words, [](int word) { return LessonContent().IsSkipWord(word); });
  return words;
}

}  // namespace

void PointRightPicModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("OptionObj", OptionObj)("RightTransform", RightTransform);
  fields("DeepColor", DeepColor)("HasEndingCardAnim", HasEndingCardAnim);
  fields("Lift", Optional(Lift))("AboveRow", Optional(AboveRow));
  fields("WaitsForAnswer", WaitsForAnswer);
  fields.Operation<int>("SelectPic", [this](int index) { SelectPic(index); });
  fields.Operation("GiveAnswer", [this] { GiveAnswer(); });
}

void PointRightPicModule::OnInit() {
  LessonModule::OnInit();
  ListEntries();
  Require(1, "word", _rightWordIndexList.size());
  WaitWhileAway();
}

void PointRightPicModule::ListEntries() {
  LoadAvailablePagesRange();
  _wordIndexList = WithoutSkipped(AvailableWords());
  _rightWordIndexList = Shuffle(Audible(WithoutSkipped(WordsToAsk())));
  TotalStar = kStarsPerWord * std::ssize(_rightWordIndexList);
}

void PointRightPicModule::StartLesson() {
  for (const OptionCard* card : OptionObj)
    _optionPosion.push_back(card->object->AnchoredPosition());
  HideCards();
  Stage::Current().screenResized.Add(this, [this] {
    for (int slot = 0; slot < std::ssize(_optionIndexList); ++slot)
      OptionObj[slot]->Rest(HomeOf(slot), CardScale());
  });
  LessonModule::StartLesson();
}

// --- The story ---

Routine PointRightPicModule::Story() {
  while (NextWord()) {
    Dissolve(OptionObj[0]->object->Parent());  // the last answer is large
    DealCards();
    co_await PlayRound();
  }
  if (HasEndingCardAnim) ShowEndingCards();
}

void PointRightPicModule::ShowEndingCards() {
  HideContentGO();
  ShowWordCardOnModulesEnding(false);
}

bool PointRightPicModule::NextWord() {
  if (_rightWordIndexList.empty()) return false;
  _rightWordIndex = _rightWordIndexList.back();
  _rightWordIndexList.pop_back();
  return true;
}

void PointRightPicModule::DealCards() {
  const std::vector<int> entries = EntriesBeside(_rightWordIndex);
  const size_t cards = std::min(_wordIndexList.size(), OptionObj.size());
  const int count = std::max<int>(std::min(entries.size(), cards), 1);
  const auto alike = [this](int entry, int other) { return AreAlike(entry, other); };
  _optionIndexList =
      UnlikeFirst(DrawDistinct(entries, entries.size(), {_rightWordIndex}), alike, count - 1);
  _rightPos = RandomInt(0, count);
  _optionIndexList.insert(_optionIndexList.begin() + _rightPos, _rightWordIndex);

  HideCards();  // the last answer may lie on one that isn't dealt now
  for (int slot = 0; slot < count; ++slot) {
    OptionCard& card = *OptionObj.at(slot);
    card.SlideIn(HomeOf(slot), CardScale(), slot * kBetweenCards);
    ShowPicture(*card.Picture, _optionIndexList[slot]);
  }
  if (AboveRow) AboveRow->SetActive(count <= 2);
  ReportRightWord();
}

std::vector<int> PointRightPicModule::EntriesBeside(int asked) const {
  std::vector<int> entries = _wordIndexList;
  std::erase_if(entries, [&](int entry) { return entry == asked || AreAlike(entry, asked); });
  entries = ApartByEye(entries, [&](int entry) {
    return HaveOneFigure(EntryRecord(entry), EntryRecord(asked), ShownAs());
  });
  entries.push_back(asked);
  return ApartByEar(entries, 2,
                    [&](int entry) { return entry != asked && SoundTheSame(entry, asked); });
}

bool PointRightPicModule::AreAlike(int entry, int other) const {
  return MovingWordsAreTwins(entry, other);
}

bool PointRightPicModule::SoundTheSame(int entry, int other) const {
  return SoundAlike(EntryRecord(entry), EntryRecord(other));
}

const Lecture::Word* PointRightPicModule::EntryRecord(int entry) const {
  return WordOf(entry) == kNoWord ? nullptr : RecordOf(WordOf(entry));
}

Shown PointRightPicModule::ShownAs() const { return Shown::Moving; }

// The cards lie two in a row. Fewer than four move to the middle.
Vec3 PointRightPicModule::HomeOf(int slot) const {
  const SceneObject& card = *OptionObj[slot]->object;
  const Vec2 home = Vec2(card.LocalPosition()) - card.AnchoredPosition() + _optionPosion[slot];
  const int count = std::ssize(_optionIndexList);
  const bool aloneInRow = slot == count - 1 && slot % 2 == 0;
  return {aloneInRow ? 0 : CardScale() * home.x, count <= 2 ? 0 : home.y, 0};
}

// A single row grows into the width that two rows leave free.
float PointRightPicModule::CardScale() const {
  if (_optionIndexList.size() > 2) return 1;
  const SceneObject& cards = *OptionObj[0]->object->Parent();
  const float width = cards.Size().x * cards.WorldScale().x / object->WorldScale().x;
  return std::clamp(kRowShare * object->Size().x / width, 1.0f, kMostGrown);
}

void PointRightPicModule::ShowPicture(WordPicture& picture, int entry) const {
  picture.Show(WordOf(entry));
  if (picture.IsAnimated()) picture.Loop();
}

Turn PointRightPicModule::SayRightWord(bool first) {
  return first ? SayWordSlowly(RightWord()) : SayWord(RightWord());
}

std::string PointRightPicModule::ReportedName(int entry) const {
  return WordOf(entry) == kNoWord ? "" : NameOf(WordOf(entry));
}

Routine PointRightPicModule::PlayRound() {
  _starNum = kStarsPerWord;
  choice_.reset();
  co_await LetChoose(ReadRightWord());
  while (choice_ != _rightPos && choice_ != kGiven) {
    if (--_starNum == 0) break;
    co_await RejectChoice();
    co_await LetChoose(AskToTryAgain());
  }

  if (choice_ == _rightPos) {
    co_await RewardChoice();
  } else {
    co_await RevealAnswer();
  }
  co_await SayRightWord(false);
}

Routine PointRightPicModule::RejectChoice() {
  if (choice_ >= 0) OptionObj[*choice_]->TurnDark(DeepColor);
  choice_.reset();
  co_await ReactTo(false);
}

Routine PointRightPicModule::RewardChoice() {
  ShowAnswer(Ease::OutBack);
  if (WaitsForAnswer) co_await Seconds(OptionCard::kAnswerSeconds);
  LessonStars::S().FlyStar(_starNum);
  ++found_;
  if (Lift) Lift->Pull(float(found_ * kStarsPerWord) / TotalStar);
  const Turn praise = ReactTo(true);
  Celebrate(*OptionObj[_rightPos]->Picture, praise.seconds + kNameSeconds);
  co_await praise;
}

void PointRightPicModule::Celebrate(WordPicture& found, float seconds) {
  CurtainCall::Of(found, seconds);
}

// After the last wrong tap she names it at once, without a flourish.
Routine PointRightPicModule::RevealAnswer() {
  ShowAnswer(choice_ == kGiven ? Ease::OutBack : Ease::Default);
  if (choice_ == kGiven && WaitsForAnswer) co_await Seconds(OptionCard::kAnswerSeconds);
}

void PointRightPicModule::ShowAnswer(Ease ease) {
  OptionCard& answer = *OptionObj[_rightPos];
  answer.object->MoveToLast();  // the others fade below it
  for (OptionCard* card : OptionObj)
    if (card != &answer) ShowSoftly(*card->object, false);
  if (AboveRow) ShowSoftly(*AboveRow, false);
  answer.ShowAsAnswer(*RightTransform, ease);
}

void PointRightPicModule::HideCards() {
  for (OptionCard* card : OptionObj) card->object->SetActive(false);
}

// --- While the child chooses ---

// A child who has been away hears the rule and the question again.
Routine PointRightPicModule::LetChoose(Routine prompt) {
  const auto explain = [this] { return AfterRule(this, WaitForChoice(ReadRightWord())); };
  co_await Round(WaitForChoice(std::move(prompt)), {.onReturn = explain});
}

// Ends with a choice, or when the child has gone away.
Routine PointRightPicModule::WaitForChoice(Routine prompt) {
  prompt_ = Tell(std::move(prompt));
  const bool hasTried = _starNum < kStarsPerWord;
  for (IdleClock idle(hasTried ? kHelpAfterMistake : kIdleHelp); !choice_; co_await NextFrame()) {
    if (IsInPause || StopIfAway()) break;
    const IdleClock::Due due = idle.Tick();
    if (due.answer) GiveAnswer();
    if (due.remind) {
      prompt_.Stop();
      prompt_ = Tell(Encourage());
    }
  }
  prompt_.Stop();
  _canClick = false;
}

Routine PointRightPicModule::ReadRightWord() {
  co_await SayRightWord(true);
  _canClick = true;
}

Routine PointRightPicModule::AskToTryAgain() {
  _canClick = true;
  co_await SetTeacherAnimoji("feedback_command");
  SayRightWord(false);
}

Routine PointRightPicModule::Encourage() {
  _canClick = true;
  for (const OptionCard* card : OptionObj) Tween::Shake(card->object);
  co_await SetTeacherAnimoji("short_encourage");
  co_await SayRightWord(false);
  while (_starNum < kStarsPerWord) {
    co_await Seconds(kRepeatAfter);
    co_await SayRightWord(false);
  }
}

// --- The ways to choose ---

void PointRightPicModule::SelectPic(int index) {
  if (!TakesTaps() || index < 0 || index >= std::ssize(_optionIndexList)) return;
  UserDataManager::S().SendPickResult(ReportedName(_optionIndexList[index]),
                                      ReportedName(_rightWordIndex));
  Choose(index);
}

void PointRightPicModule::SelectRight(int answer) { Choose(answer == 0 ? _rightPos : kGiven); }

void PointRightPicModule::OnRequestReturn(float score) {
  Print("{0} got the score {1}", ModuleName, score);
  Choose(score > Const::S().RIGHT_SCORE ? _rightPos : kNoCard);
}

void PointRightPicModule::OnRequestReturn(const std::string& text) {
  const int slot = text == "a" ? 0 : text == "b" ? 1 : text == "c" ? 2 : kNoCard;
  Choose(slot < std::ssize(_optionIndexList) ? slot : kNoCard);
}

void PointRightPicModule::Choose(int choice) {
  if (!choice_) choice_ = choice;
}

void PointRightPicModule::ListAnswers(Answers& answers) const {
  if (!TakesTaps()) return;
  for (int slot = 0; slot < std::ssize(_optionIndexList); ++slot)
    if (OptionObj[slot]->CanBeTapped()) answers.Tap(OptionObj[slot]->object, slot == _rightPos);
}

}  // namespace nimbra
