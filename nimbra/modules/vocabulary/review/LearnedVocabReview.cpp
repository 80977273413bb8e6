#include "nimbra/modules/vocabulary/review/LearnedVocabReview.h"

#include "engine/draw/Graphic.h"
#include "engine/io/Preferences.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/layout/GridLayout.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/modules/vocabulary/review/LearnedReview_CardItem.h"
#include "nimbra/props/Confetti.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr Color kWools[] = {Color::FromBytes(238, 93, 115), Color::FromBytes(24, 185, 196),
                            Color::FromBytes(140, 106, 214)};
constexpr int kGroup = 3;
constexpr float kSecondsToHint = 5;
constexpr char leaderKey[] = "LearnedVocabReview_LeaderKey";  // this device has seen the hint

float Sound(const std::string& name, float volume) {
  return AudioManager::S().PlayAudioClip("ReviewSound/" + name, volume);
}

void Tighten(SceneObject& line, Vec3 from, Vec3 to) {
  const Vec2 start = line.Parent()->ToLocal(from);
  const Vec2 way = Vec2(line.Parent()->ToLocal(to)) - start;
  line.SetLocalPosition({start, 0});
  line.SetLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))});
  line.SetWidth(glm::length(way));
}

}  // namespace

void LearnedVocabReview::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("UpGroup", UpGroup)("DownGroup", DownGroup)("LeaderHand", LeaderHand)("Friend", Friend);
  fields("StartPoint", StartPoint)("DragPoint", DragPoint)("Line", Line)("ContentGO", ContentGO);
}

void LearnedVocabReview::OnInit() {
  LessonModule::OnInit();
  for (GridLayout* row : Refs<GridLayout>{UpGroup, DownGroup}) row->object->SetActive(false);
  ContentGO->SetLocalPosition({ContentGO->Size().x, 0, 0});
  FitToScreen(this, [this] {
    DealItemLayOut();
    for (const Tie& tie : ties_) Tighten(*tie.line, tie.card->LinePoint(), tie.label->LinePoint());
  });
  words = ShuffledWords(*this, LessonData->config().beforewords());
  if (words.size() < kGroup) {
    PrintError("review word count is Too little, the num is {0}", words.size());
    words.clear();
  }

  for (Card* card : UpGroup->object->FindAllBelow<Card>()) {
    CardItemList.push_back(card);
    Listen(*card);
    card->Tapped.Add(this, [this, card] { OnCardTap(*card); });
    card->Released.Add(this, [this, card] { UpDeal(*card, card, card->Partner<Label>()); });
  }
  for (Label* label : DownGroup->object->FindAllBelow<Label>()) {
    TextItemList.push_back(label);
    Listen(*label);
    label->Tapped.Add(this, [this, label] { OnLabelTap(*label); });
    label->Released.Add(this, [this, label] { UpDeal(*label, label->Partner<Card>(), label); });
    label->SpeakAction = {this, [this](int word) { PlayWordNormal(*words[word]); }};
  }
}

void LearnedVocabReview::DealItemLayOut() {
  const Vec2 room = ContentGO->Size();
  const float side = std::min(room.x * 0.25f * 0.9f, room.y * 2 / 3 - 6);
  UpGroup->cellSize = {side, side + 6};
  DownGroup->cellSize = {side, side * 471 / 500};
  for (GridLayout* row : Refs<GridLayout>{UpGroup, DownGroup}) {
    row->spacing = {0.1f * side, 0};
    row->object->RequestLayout();
  }
}

void LearnedVocabReview::Listen(LearnedReviewItem& item) {
  item.DragObject = DragPoint;
  item.ComesToFront = false;
  item.Pressed.Add(this, [this, &item] { OnPress(item); });
  item.DragBegan.Add(this, [this] { ForgetTappedCard(); });
  item.CutOff.Add(this, [this, &item] { UpDeal(item, nullptr, nullptr); });
}

// The mascot opens it, not the teacher.
void LearnedVocabReview::SayStartSentence() {
  SetMonsterState(MonsterStateType::LESSON_START_END);
  Delay(Sound("VocabReview_Start", 0.5f), [this] { OnStartSentenceFinish(); });
}

void LearnedVocabReview::SayEndSentence() {
  words.empty() ? OnEndSentenceFinish() : ModuleBuilder::Play(*ModuleData, "EndSentence", *this);
}

// --- The story ---

Routine LearnedVocabReview::Story() {
  for (size_t first = 0; first < words.size(); first += kGroup) {
    SetItemContent(first);
    Sound("LearnedVocabReview_Enter", 0.2f);
    co_await Slide(1, 0);
    co_await WaitForMatches();
    co_await Seconds(1);
    const bool isLast = first + kGroup >= words.size();
    if (isLast) co_await TeacherQuiet();  // the end's sentence would cut her praise off
    co_await Slide(0, -1);
  }
  HideContentGO();
}

// The last group is filled up with the first words.
void LearnedVocabReview::SetItemContent(size_t first) {
  for (GridLayout* row : Refs<GridLayout>{UpGroup, DownGroup}) row->object->SetActive(true);
  const Refs<Label> labels = Shuffle(TextItemList);
  for (int i = 0; i < kGroup; ++i) {
    Card& card = *CardItemList[i];
    card.LeardTarget = labels[i];
    card.TheIndex = labels[i]->TheIndex = (first + i) % words.size();
    card.cardImage->ShowStill(*words[card.TheIndex]);
    labels[i]->wordText->SetText(NameOf(*words[card.TheIndex]));
  }
  for (const Tie& tie : std::exchange(ties_, {})) tie.line->Destroy();
  if (SceneObject* line = std::exchange(CurrentLineImage, nullptr)) line->Destroy();
  errorTime = 0;
}

Routine LearnedVocabReview::Slide(float from, float to) {
  return Over(0.5f, [=, this](float share) {
    ContentGO->SetLocalPosition({Lerp(from, to, share) * ContentGO->Size().x, 0, 0});
  });
}

Routine LearnedVocabReview::WaitForMatches() {
  for (Card* card : CardItemList) {
    card->Open(true);
    card->LeardTarget->Open(true);
  }
  canRecord = true;
  if (!Prefs().HasKey(leaderKey)) {
    Prefs().SetInt(leaderKey, 1);
    recordLeaderTime = kSecondsToHint;
  }

  for (; ties_.size() < kGroup; co_await NextFrame()) {
    if (!canRecord || (recordLeaderTime += Now().delta) < kSecondsToHint) continue;
    recordLeaderTime = 0;
    canRecord = false;
    handCor = Tell(HandLeader());
  }
}

Routine LearnedVocabReview::HandLeader() {
  const auto open = std::ranges::find_if(CardItemList, [](Card* any) { return any->CanDrag; });
  if (open == CardItemList.end()) co_return;
  const Card& card = **open;
  LeaderHand->SetActive(true);
  co_await Over(0.6f, [&](float share) {
    LeaderHand->SetPosition(Lerp(card.LinePoint(), card.LeardTarget->LinePoint(), share));
  });
  LeaderHand->SetActive(false);
  canRecord = true;
}

// --- The child's touches ---

void LearnedVocabReview::OnPress(const LearnedReviewItem& item) {
  canRecord = false;
  recordLeaderTime = 0;
  handCor.Stop();
  LeaderHand->SetActive(false);
  pressed_ = &item;
}

void LearnedVocabReview::OnLateUpdate() {
  if (!pressed_ || !pressed_->IsDraging() || !pressed_->WasDragged()) return;
  StartPoint->SetPosition(pressed_->LinePoint());
  DrawImageLine();
}

// After a mere tap the hand stays away.
void LearnedVocabReview::UpDeal(const LearnedReviewItem& item, Card* card, Label* label) {
  if (!item.WasDragged()) return;
  canRecord = true;
  if (CurrentLineImage) CurrentLineImage->SetActive(false);
  if (card && label) Judge(*card, *label);
}

void LearnedVocabReview::OnCardTap(Card& card) {
  ForgetTappedCard();
  card.ClickItemColor(true);
  clickCard = &card;
}

void LearnedVocabReview::OnLabelTap(Label& label) {
  if (Card* card = std::exchange(clickCard, nullptr)) Judge(*card, label);
}

void LearnedVocabReview::ForgetTappedCard() {
  if (Card* card = std::exchange(clickCard, nullptr)) card->ClickItemColor(false);
}

// Nobody could tell twins apart; and of three, the last may be left with another's label.
bool LearnedVocabReview::Fits(const Card& card, const Label& label) const {
  return card.LeardTarget == &label || AreTwins(*words[card.TheIndex], *words[label.TheIndex]);
}

void LearnedVocabReview::Judge(Card& card, Label& label) {
  if (Fits(card, label)) {
    // The twin's card then has the other label.
    for (Card* owner : CardItemList)
      if (owner->LeardTarget == &label) std::swap(owner->LeardTarget, card.LeardTarget);
    return Match(card, label);
  }
  ++errorTime;
  Sound("MatchError", 0.2f);
  card.ErrorState();
  label.ErrorState();
}

void LearnedVocabReview::Match(Card& card, Label& label) {
  if (clickCard == &card) clickCard = nullptr;  // tapped while the other hand drew its line
  ReportWord(card.TheIndex, *words[card.TheIndex]);
  Remember(Learnt::Of(*words[card.TheIndex]));
  StartPoint->SetPosition(card.LinePoint());
  DragPoint->SetPosition(label.LinePoint());
  DrawImageLine();
  ties_.push_back({std::exchange(CurrentLineImage, nullptr), &card, &label});
  card.DragRight();
  label.DragRight();

  if (ties_.size() < kGroup) {
    Sound("MatchRight", 0.2f);
  } else {
    SayOneOf(*this, ModuleData->feedback_positive());
    LessonStars::S().FlyStar(std::max(3 - errorTime, 1));
    Sound("LearnedVocabReview_MatchRight", 0.5f);
  }
  Friend->PlayThenLoop("cheer", "idle");
  ThrowConfetti(object);
}

void LearnedVocabReview::DrawImageLine() {
  // Another finger's match may have kept the last one.
  if (!CurrentLineImage) {
    CurrentLineImage = Line->Clone(Line->Parent());
    for (Graphic* part : CurrentLineImage->FindAllBelow<Graphic>())
      part->color = kWools[ties_.size() % std::size(kWools)];
  }
  CurrentLineImage->SetActive(true);
  Tighten(*CurrentLineImage, StartPoint->Position(), DragPoint->Position());
}

void LearnedVocabReview::ListAnswers(Answers& answers) const {
  for (const Card* card : CardItemList) {
    for (const Label* label : TextItemList)
      if (card->CanDrag && label->CanDrag)
        answers.Drag(card->object, label->object, Fits(*card, *label));
  }
}

}  // namespace nimbra
