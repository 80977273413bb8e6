/*
 * Runs a sentence puzzle on a beach. Write lays out the slots and puts a word on each, WashOut
 * sends words to points in the sea, and Place puts them back until `away_` reaches zero and the
 * sentence hops. Write must come first, as it stores the words and the layout that later steps and
 * screen changes use again. Meanwhile the mascot speaks his lead and raises the sign, whose board
 * shows the picture large after Write and small after WashOut.
 */
#include "nimbra/props/beach/Beach.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/props/PictureShape.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

// Where the words wait: between the sign and the end of the points' area, in even rows of two, or
// of three in longer sentences.
constexpr float kFromBoard = 10, kFromEnd = 18;
constexpr int kPointsInRow = 3;
constexpr int kFewWords = 4;
constexpr float kFullestRow = 0.95f;  // of it, for words

// The picture while its sentence is read, in the middle of the empty sea.
constexpr Vec3 kInMiddle{470, 50, 0};  // from the mascot
constexpr float kLarge = 1.7f;
constexpr float kToSignSeconds = 0.4f;

constexpr float kGoneAfter = 0.25f, kArrivalSeconds = 0.25f;  // the last sentence; the next one

constexpr int kMostLeads = 2;  // begun, however often the teacher cuts him short

// A sentence that is whole again: its words hop in turn.
constexpr float kHop = 34, kHopSeconds = 0.3f, kBetweenHops = 0.06f;

SceneObject* MakeLabel(const char* screen, SceneObject* parent, const std::string& word) {
  const auto label = Instantiate(screen, parent);
  Text& text = *label->FindBelow<Text>();
  text.SetText(word);
  label->SetSize(text.PreferredSize());
  return label;
}

// Two sentences at once could not be read.
void ComeAfterTheLast(SceneObject& words) {
  CanvasGroup* group = words.GetOrAdd<CanvasGroup>();
  group->alpha = 0;
  Tween::Fade(group, 1, kArrivalSeconds).After(kGoneAfter);
}

float WidthOf(std::span<BeachWord* const> row) {
  float sum = 0;
  for (const BeachWord* word : row) sum += word->WidthAfloat();
  return sum;
}

}  // namespace

void Beach::Describe(Fields& fields) {
  fields("Sea", Sea)("YellowCrab", YellowCrab)("Zibbo", Zibbo)("Sign", Sign)("TheImage", TheImage);
  fields("FixationTextParent", FixationTextParent)("WordParent", WordParent);
  fields("Pole", Pole)("Board", Board);
}

void Beach::OnCreate() {
  boardOnSign_ = Board->LocalPosition();
  Stage::Current().screenResized.Add(this, [this] { FollowScreen(); });
}

// --- The sentence ---

void Beach::Write(const std::vector<std::string>& words, BeachWord::Manner manner, LayOut layOut) {
  Sea->Calm();
  for (SceneObject* parent : Refs<SceneObject>{FixationTextParent, WordParent}) {
    Dissolve(parent);
    parent->DestroyChildren();
    ComeAfterTheLast(*parent);
  }
  Slots.clear();
  Words.clear();
  // The old words are gone, so a change of screen must not spread them.
  flotsam_ = {};
  layOut_ = std::move(layOut);
  for (const std::string& text : words) {
    Slots.emplace_back(MakeLabel("Props/Beach/Slot", FixationTextParent, text)->Get<BeachSlot>());
    Slots.back()->text = text;
  }
  // Must run before the words are made, since LieOn copies each slot's position and scale.
  layOut_(FixationTextParent->Children());
  if (Sign->IsActive()) ShowPicture(true);

  for (BeachSlot* slot : Slots) {
    const auto word = MakeLabel("Props/Beach/Word", WordParent, slot->text)->Get<BeachWord>();
    word->text = slot->text;
    word->manner = manner;
    word->LieOn(*slot);
    Words.emplace_back(word);
  }
}

RoutineHandle Beach::WashOut(Refs<BeachWord> words, SandBeachPoint_LV* first) {
  away_ = static_cast<int>(std::min(words.size(), Sea->PointList.size()));
  ShowPicture(false);

  const int inRow = away_ <= kFewWords ? 2 : kPointsInRow;
  std::vector<SandBeachPoint_LV*> points;
  // The list is read as rows of three points. Four words in rows of two take points 0, 1, 3 and 4;
  // five in rows of three take 0 to 4.
  for (int i = 0; i < away_; ++i)
    points.push_back(Sea->PointList[i / inRow * kPointsInRow + i % inRow]);
  flotsam_ = {{words.begin(), words.begin() + away_}, inRow};
  ShuffleInPlace(flotsam_.words);
  // The first of the given words gets this point. If it is not among the chosen ones, it replaces
  // the first of them; then the word swaps with the one shuffled there. Needs at least one word.
  if (first) {
    auto its = std::ranges::find(points, first);
    if (its == points.end()) *(its = points.begin()) = first;
    std::swap(*std::ranges::find(flotsam_.words, words.front()),
              flotsam_.words[its - points.begin()]);
  }

  // MoorAt reads the point and the flight reads the mooring, so the order is point, spread,
  // flight.
  for (int i = 0; i < away_; ++i) flotsam_.words[i]->Point = points[i];
  Spread(flotsam_);
  RoutineHandle flight;
  for (BeachWord* word : flotsam_.words) flight = word->WashAway();
  return flight;
}

// Row by row between the board and the edge. All are as large as the fullest row allows, and as the
// rows lie apart.
void Beach::Spread(const Flotsam& flotsam) {
  if (flotsam.words.empty()) return;
  const std::vector<BeachWord*> words(flotsam.words.begin(), flotsam.words.end());
  std::vector<std::span<BeachWord* const>> rows;
  for (std::span rest(words); !rest.empty(); rest = rest.subspan(rows.back().size()))
    rows.push_back(rest.first(std::min<size_t>(flotsam.inRow, rest.size())));

  const SceneObject& area = *Sea->PointList.front()->object->Parent();
  const auto inArea = [&](float x) { return WordParent->ToLocal(area.ToWorld({x, 0, 0})).x; };
  // Uses the board's resting place on the sign, as the board itself may still be large or on its
  // way back.
  const float left =
      inArea(area.ToLocal(Sign->Position()).x + boardOnSign_.x + Board->Size().x / 2 + kFromBoard);
  const float width = inArea(area.LocalRect().max.x - kFromEnd) - left;
  float scale = std::min(words.front()->Slot->object->LocalScale().x,
                         RowHeight(rows.size()) / BeachWord::kHeightAfloat);
  // With a width of 1000 and words of 1900 in sum, the scale is at most 0.5, and a twentieth of
  // the width stays free.
  for (const auto& row : rows) scale = std::min(scale, kFullestRow * width / WidthOf(row));

  for (const auto& row : rows) {
    // What is left is shared evenly. With a width of 1000 and scaled words of 300 and 500, the gap
    // is 100, the rooms are 400 and 600, and the centres lie 200 and 700 from the left.
    const float gap = (width - scale * WidthOf(row)) / row.size();
    float x = left;
    for (BeachWord* word : row) {
      const float room = gap + scale * word->WidthAfloat();
      word->MoorAt(x + room / 2, scale);
      x += room;
    }
  }
}

void Beach::FollowScreen() {
  // Before the first Write there is no layout to call.
  if (Words.empty()) return;
  layOut_(FixationTextParent->Children());
  for (BeachWord* word : Words)
    if (!word->Slot->CanEnter) word->LieOn(*word->Slot);
  Spread(flotsam_);
}

float Beach::RowHeight(size_t rows) const {
  const auto heightOf = [&](int point) {
    return WordParent->ToLocal(Sea->PointList[point]->object->Position()).y;
  };
  return heightOf(0) - heightOf(rows > 2 ? 2 * kPointsInRow : kPointsInRow);
}

void Beach::Place(BeachWord& word, BeachSlot& slot) {
  // If A belongs to slot 1 and its equal B to slot 2, A on slot 2 leaves slot 1 to B. On a word's
  // own slot the trade changes nothing.
  if (slot.CanEnter) {
    slot.word->Slot = word.Slot;
    word.Slot->word = slot.word;
  }
  word.LieOn(slot);
  word.object->MoveToFirst();
  EffectManager::S().PlayEffect("Puzzle_1", word.object->Position(), 1);
  ++placed_;
  if (--away_ == 0) CheerWords();
}

void Beach::CheerWords() {
  EffectManager::S().PlayEffect("win_cfx", WordParent->Position(), 1);
  float delay = 0;
  for (BeachWord* word : Words) {
    const Vec3 place = word->object->LocalPosition();
    Tween::MoveLocal(word->object, place + Vec3(0, kHop, 0), kHopSeconds / 2)
        .With(Ease::OutSine)
        .After(delay += kBetweenHops)
        .PingPong(2);
  }
}

void Beach::ListAnswers(Answers& answers) const {
  for (const BeachWord* word : Words) {
    // Words in the sentence or still in flight take no drags and are left out.
    if (!word->CanDrag) continue;
    answers.Drag(word->object, word->Slot->object);
    answers.Drag(word->object, Zibbo->object, false);
  }
}

// --- The mascot ---

// On his sign, or large.
void Beach::ShowPicture(bool large) {
  ShowSoftly(*Pole, !large);
  // The board moves within the sign, so the sign's own offset comes off: with the sign at x 100,
  // the board goes to 370.
  const Vec3 middle = kInMiddle - Sign->LocalPosition();
  Tween::MoveLocal(Board, large ? middle : boardOnSign_, kToSignSeconds);
  Tween::Scale(Board, large ? kLarge : 1, kToSignSeconds);
}

void Beach::SetPicture(std::shared_ptr<Texture> picture) {
  // Measured before the image changes its size, so the board keeps its rim around a picture of
  // another shape.
  const Vec2 rim = Board->Size() - TheImage->object->Size();
  TakeShape(*TheImage->object, picture.get());
  Board->SetSize(TheImage->object->Size() + rim);
  TheImage->texture = std::move(picture);
}

void Beach::RaiseSign(std::function<SoundHandle()> say) {
  speakLead_ = StartRoutine(SpeakLead(std::move(say)));
}

Routine Beach::SpeakLead(std::function<SoundHandle()> say) {
  // `placed_` is never set back, so only words placed from here on count.
  const int placedBefore = placed_;
  int begun = 0;
  for (bool understood = false; !understood && begun < kMostLeads;) {
    const SoundHandle line = say();
    co_await Until([&] { return line.HasBegun() || placed_ > placedBefore; });
    // A line that a word overtook before it began is stopped and not counted. One that was cut
    // short is said once more, and after two the sign comes anyway.
    if (line.Sounding()) {
      ++begun;
      Zibbo->Play("shuohua", true);
    } else {
      line.Stop();
    }
    co_await line;
    Zibbo->Play("Idle02", true);
    understood = line.WasHeard() || placed_ > placedBefore;
  }
  Zibbo->PlayThenLoop("jupaizi", "Idle01");
  co_await Seconds(0.8f);
  Sign->SetActive(true);
  Tween::Scale(Sign, 0.0f, 0.25f).From().With(Ease::OutBack);
}

void Beach::Rejoice() {
  // Otherwise the lead could go on and raise the sign again.
  speakLead_.Stop();
  ShowSoftly(*Sign, false);
  Zibbo->Play("excited", true);
}

}  // namespace nimbra
