#include "nimbra/modules/vocabulary/review/CurrentWeekVocabReview.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/StarRule.h"
#include "nimbra/modules/vocabulary/review/CWVReviewWordItem.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/widgets/GridCenterLayout.h"

namespace nimbra {
namespace {

constexpr int kColumns = 3;
constexpr int kMostCards = 9;
constexpr int kWordsAskedFor = 3;
constexpr int kFailuresToAnotherRepeat = 3;
constexpr float kToNextName = 0.12f;

}  // namespace

void CurrentWeekVocabReview::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("CardPanel", CardPanel)("curve", curve)("ButtonPanel", ButtonPanel)("Friend", Friend);
  fields.Operation("OneMore", [this] { Choose(true); });
  fields.Operation("Finish", [this] { Choose(false); });
}

void CurrentWeekVocabReview::OnInit() {
  LessonModule::OnInit();
  words = AtMost(kMostCards, ShuffledWords(*this, LessonData->config().weekwords()));
  if (!Require(1, "word", words.size())) return;
  CreatCardItem();
  FitToScreen(this, [this] { SetCardLayOut(); });
}

void CurrentWeekVocabReview::SetCardLayOut() {
  const Vec2 room = CardPanel->object->Size();
  const int rows = (std::ssize(words) + kColumns - 1) / kColumns;
  const float width = std::min(room.x / 3.5f, room.y / (1.35f * rows) - 10);
  const float height = width + 10;
  CardPanel->padding.left = std::trunc(width * 0.125f);
  CardPanel->padding.right = std::trunc((room.x - 3.5f * width) / 2);
  CardPanel->padding.top = std::trunc((room.y - 1.35f * rows * height) / 2);
  CardPanel->cellSize = {width, height};
  CardPanel->spacing = {width * 0.125f, height * 0.25f};

  // They lie in the order of the words, whichever is on top.
  const Ref<SceneObject> top = CardPanel->object->Children().back();
  for (CWVReviewWordItem* card : ItemList) card->object->MoveToLast();
  CardPanel->Arrange();
  top->MoveToLast();
}

void CurrentWeekVocabReview::CreatCardItem() {
  const size_t lastRow = (words.size() - 1) / kColumns * kColumns;
  for (size_t i = 0; i < words.size(); ++i) {
    SceneObject* card = CardPanel->object->Child(0)->Clone(CardPanel->object);
    card->SetActive(true);
    ItemList.push_back(card->Get<CWVReviewWordItem>());
    ItemList.back()->Init(*words[i], NameOf(*words[i]), i % kColumns, i >= lastRow);
  }
}

// The mascot opens it, not the teacher.
void CurrentWeekVocabReview::SayStartSentence() {
  PlayZibboModuleStart();
  const float seconds = AudioManager::S().PlayAudioClip("ReviewSound/ReviewCurrentWeek", 0.5f);
  Delay(seconds, [this] { OnStartSentenceFinish(); });
}

void CurrentWeekVocabReview::SayEndSentence() {
  words.empty() ? OnEndSentenceFinish() : ModuleBuilder::Play(*ModuleData, "EndSentence", *this);
}

void CurrentWeekVocabReview::End() {
  for (CWVReviewWordItem* card : ItemList) card->GC();
}

// --- The story ---

Routine CurrentWeekVocabReview::Story() {
  PlayZibboModuleStartEnd();
  if (words.empty()) co_return;
  co_await CardShow();
  RefillPicks();
  for (int i = 0; i < std::min<int>(kWordsAskedFor, words.size()); ++i) co_await RandomOneWord();

  for (;;) {
    RoutineHandle names = Tell(NameAll());
    ButtonPanel->SetActive(true);
    co_await Until([this] { return !ButtonPanel->IsActive(); });
    if (!wantsMore_) break;
    names.Stop();
    if (useIndexList.size() <= 1) RefillPicks();
    co_await RandomOneWord();
  }
  HideContentGO();
}

void CurrentWeekVocabReview::Choose(bool more) {
  wantsMore_ = more;
  ButtonPanel->SetActive(false);
}

Routine CurrentWeekVocabReview::CardShow() {
  CardPanel->SetEnabled(false);  // a picked card changes its order, and must keep its place
  for (size_t i = 0; i < words.size(); ++i) {
    AudioManager::S().PlayAudioClip(Format("ReviewSound/em{0}", i % 5), 0.2f);
    ItemList[i]->BGScale(true);
    co_await PlayWordNormal(*words[i]);
  }
  co_await Seconds(0.2);
}

// The wall is complete before the child looks back at it.
Routine CurrentWeekVocabReview::NameAll() {
  for (CWVReviewWordItem* card : ItemList) {
    if (card != picked_) card->ShowWord();
    co_await Seconds(kToNextName);
  }
}

void CurrentWeekVocabReview::RefillPicks() { useIndexList = Indexes(words.size()); }

Routine CurrentWeekVocabReview::RandomOneWord() {
  const int index = RandomItem(useIndexList);
  std::erase(useIndexList, index);
  CWVReviewWordItem& card = *(picked_ = ItemList[index]);
  card.object->MoveToLast();
  card.Move(true);
  for (CWVReviewWordItem* other : ItemList) other->MakeRoom(other != &card);
  co_await Over(0.5f, [&](float share) { card.SetPicked(curve.Evaluate(share)); });

  ReportWord(index, *words[index]);
  if (std::exchange(firstRead, false)) co_await SayOneOf(*this, ModuleData->command_sentence());
  co_await Practise(*words[index]);
  card.Move(false);
  card.BGScale(false);
  for (CWVReviewWordItem* other : ItemList) other->MakeRoom(false);
}

Routine CurrentWeekVocabReview::Practise(const Lecture::Word& word) {
  const Lecture::LessonModule& lines = *ModuleData;
  const auto listen = [&] { return Evaluate(DataTransTool::GetTextForASR(word, NameOf(word))); };
  if (Award(co_await listen()) > 0) co_return co_await SayOneOf(*this, lines.feedback_positive());

  // She says it first. Every third repeat that fails gets one more.
  int stars = 0;
  for (const auto* request = &lines.feedback_echo();; request = &lines.feedback_asking_again()) {
    co_await SayOneOf(*this, *request);
    co_await PlayWordNormal(word);
    stars = Award(co_await listen());
    if (stars > 0 || ++echoTime % kFailuresToAnotherRepeat != 0) break;
  }
  co_await SayOneOf(*this, stars == 3 ? lines.feedback_positive() : lines.feedback_neutral());
}

int CurrentWeekVocabReview::Award(float score) {
  const int stars = StarRule().Judge(score).stars;
  if (stars == 0) return 0;
  LessonStars::S().FlyStar(stars);
  picked_->Win();
  Friend->PlayThenLoop("cheer", "idle");
  return stars;
}

}  // namespace nimbra
