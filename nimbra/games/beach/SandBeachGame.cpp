#include "nimbra/games/beach/SandBeachGame.h"

#include "engine/core/Fields.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/games/beach/LowScorePages.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/props/InviteTouch.h"

namespace nimbra {
namespace {

constexpr int kRounds = 4;
constexpr float kWordsOnPhone = 1.6f;
constexpr int kHandsPoint = 3;
constexpr char kSpokenSigns[] = "&+=%@#$";  // are words, unlike a dash

}  // namespace

void SandBeachGame::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("Shore", Shore)("BGLerpIn_Items", BGLerpIn_Items);
  fields("RightDis", RightDis)("WordScal", WordScal);
  fields("SpaceWigth", rules_.SpaceWigth)("LineSpace", rules_.LineSpace);
  fields("_bgFadeInTime", rules_.slideSeconds);
}

void SandBeachGame::OnInit() {
  GameModule::OnInit();
  if (rules_.levelOne) HasLead = HandBudget{"SandBeachGame_LV1", 6}.Spend();
  pages_ = ChoosePages();
  EndUnless(1, "page besides the cover", pages_.size(), Spoken::BothSentences);

  const Vec2 tide{Shore->Sea->LoopMoveDis, Shore->Sea->LoopMoveDis_Small};
  FitToScreen(this, [this, tide] {
    Shore->Sea->LoopMoveDis = tide.x * (OnPad() ? 1 : 0.7f);
    Shore->Sea->LoopMoveDis_Small = tide.y * (OnPad() ? 1 : 0.5f);
  });
  for (MovePart_UI* part : BGLerpIn_Items) part->SetProgress(0);
}

void SandBeachGame::StartLesson() {
  Print("{0} StartLesson", ModuleName);
  GameModule::StartLesson();
}

// --- Pages and words ---

std::vector<int> SandBeachGame::ChoosePages() {
  const std::vector<int> pool = PagePool({.coversInRange = true});
  // A beginner's page without words takes no round, either.
  BookScores book{
      .scores = SaveLessonManager::S().UserReadingScore.GetTypeSerialValues(LESSON_TYPE::Reading),
      .isCover = [this](int page) {
        return LessonContent().IsCoverPage(page) || (rules_.levelOne && WordsOf(page).empty());
      }};
  if (!AvailablePages.empty()) book.range = pool;
  if (!rules_.levelOne) {
    if (book.scores.empty()) PrintError("beach data init error :{0}", "no reading scores");
    return GetLowScoreIndex(book, kRounds);
  }

  std::vector<int> pages = book.scores.empty() ? pool : GetLowScoreIndex_LV(book, kRounds);
  std::erase_if(pages, [this](int page) { return WordsOf(page).empty(); });
  return AtMost(kRounds, Shuffle(std::move(pages)));
}

std::vector<std::string> SandBeachGame::WordsOf(int page) const {
  std::string line = LineOf(page);
  if (rules_.levelOne) {
    line = DealStringSymbol(line);
  } else {
    line = Replace(Replace(Replace(line, "‘", "'"), "，", ","), "。", ".");
  }
  std::vector<std::string> words;
  for (const std::string& piece : Split(Replace(line, "\n", " "), ' ')) {
    const bool isSign = piece.find_first_of(kSpokenSigns) != piece.npos;
    if (!isSign && DealStringSymbol(piece).empty()) continue;
    // Beginners see the apostrophe in "can't", but no quotation marks.
    words.push_back(Trim(piece, rules_.levelOne ? "'" : "\r"));
  }
  return words;
}

float SandBeachGame::WordScale() const { return OnPad() ? WordScal : kWordsOnPhone; }

// In centred lines. A sentence that would reach beyond its area is made smaller.
void SandBeachGame::LayOut(const std::vector<SceneObject*>& slots, float scale) const {
  struct Line {
    std::vector<SceneObject*> slots;
    float width = 0;
  };
  if (slots.empty()) return;
  const Vec2 room = Shore->FixationTextParent->Size();
  const float gap = rules_.SpaceWigth * scale;
  std::vector<Line> lines;
  for (SceneObject* slot : slots) {
    const float width = slot->Size().x * scale;
    if (lines.empty() || lines.back().width + gap + width > room.x) lines.push_back({{}, -gap});
    lines.back().slots.push_back(slot);
    lines.back().width += gap + width;
  }
  const float pitch = (rules_.LineSpace + slots.back()->Size().y / WordScale()) * scale;
  if (lines.size() > 2 && pitch * lines.size() > room.y) return LayOut(slots, 0.9f * scale);

  float y = pitch * (lines.size() - 1) / 2;
  for (const Line& line : lines) {
    float left = -line.width / 2;
    for (SceneObject* slot : line.slots) {
      slot->SetLocalScale(scale);
      slot->SetLocalPosition({left + slot->Size().x * scale / 2, y, 0});
      left += slot->Size().x * scale + gap;
    }
    y -= pitch;
  }
}

// --- The story ---

Routine SandBeachGame::Story() {
  Tell(InviteTouch(object, [this](int) -> Invitation {
    for (const BeachWord* word : Shore->Words)
      if (!rules_.levelOne && word->CanBeTouched()) return {word->object, word->Slot->object};
    return {};
  }));
  co_await BG_LerpIn();
  for (const int page : pages_) co_await PlayPage(page);
  Shore->Rejoice();
  if (!rules_.levelOne) co_return co_await Seconds(1);
  co_await PlayCheer(0.5f);
}

Routine SandBeachGame::BG_LerpIn() {
  Shore->Sea->Start();
  Print("{0} element done", ModuleName);
  co_await Over(rules_.slideSeconds, [this](float share) {
    for (MovePart_UI* part : BGLerpIn_Items) part->SetProgress(share);
  });
  Shore->Zibbo->Play("Idle02", true);
  Shore->YellowCrab->Start();
}

Routine SandBeachGame::PlayPage(int page) {
  Write(page);
  const Turn reading = SayPage(page);
  if (rules_.levelOne || Shore->Words.empty()) co_await reading;
  if (Shore->Words.empty()) co_return;

  co_await Shore->Sea->BigWave();
  co_await WashOut();
  co_await Until([this] { return Shore->WordsAway() == 0 && wordClip_.Ended(); });
}

void SandBeachGame::Write(int page) {
  Print("ResetWordMessage word:{0}", LineOf(page));
  Shore->SetPicture(PictureOf(page));
  Shore->Write(WordsOf(page), {.jumpsToFinger = rules_.levelOne},
               [this](const std::vector<SceneObject*>& slots) { LayOut(slots, WordScale()); });
  for (BeachWord* word : Shore->Words) {
    if (rules_.levelOne) word->KeepWithin(object);
    Event<>& asksForIt = rules_.levelOne ? word->DragBegan : word->Pressed;
    asksForIt.Add(this, [this, page, word] { PointWordSpeak(page, word->text); });
    word->Pressed.Add(this, [this] { StopHand(); });
    word->Released.Add(this, [this, word] { Judge(*word); });
  }
}

// Which words stay, when there are more than points, is left to chance; the hand needs the first.
Routine SandBeachGame::WashOut() {
  const bool guided = std::exchange(HasLead, false);
  Refs<BeachWord> words = Shore->Words;
  std::span<ListedRef<BeachWord>> byChance = std::span(words).subspan(guided ? 1 : 0);
  ShuffleInPlace(byChance);
  SandBeachPoint_LV* handsPoint = guided ? Shore->Sea->PointList.at(kHandsPoint).Get() : nullptr;
  const RoutineHandle flight = Shore->WashOut(words, handsPoint);
  Print("ResetWordMessage _usePointList:{0}", Shore->WordsAway());
  if (std::exchange(_firstSpeak, false))
    Shore->RaiseSign([this] { return PlaySound("SandBeach/SandBeach_Zibbo", 0.5f); });
  co_await flight;
  if (guided) SlideHand(words.front()->object, Shore->Slots.front()->object);
}

void SandBeachGame::PointWordSpeak(int page, const std::string& word) {
  wordClip_ = SayPageWord(page, word);
}

void SandBeachGame::Judge(BeachWord& word) {
  BeachSlot* slot =
      word.DistanceTo(*word.Slot) <= RightDis ? word.Slot.Get() : word.EqualSlotUnderFinger();
  slot ? Shore->Place(word, *slot) : word.FloatBack();
  if (rules_.levelOne)
    UserDataManager::S().SendSentenceGame(word.text, word.StartTime, word.EndTime, slot != nullptr);
}

}  // namespace nimbra
