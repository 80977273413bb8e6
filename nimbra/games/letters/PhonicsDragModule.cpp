/*
 * Takes the words one after another: Story lays a word's parts out as they will stand when placed,
 * copies the slots from that, throws the parts around the easel and waits. A release goes through
 * PutUpDeal, which settles a part or sends it back; only the one that leaves no part loose counts
 * as the move that ends the wait. Then the whole word replaces its parts and the picture is
 * coloured. What is still to be placed isn't counted anywhere but read from the parts by IsLoose,
 * and CanShake decides whether the idle reminder shows.
 */
#include "nimbra/games/letters/PhonicsDragModule.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/games/letters/PhonicsDragItem.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/ColouringPicture.h"
#include "nimbra/lesson/parts/PhonicsRow.h"
#include "nimbra/props/InviteTouch.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/teacher/camera/StickerManager.h"

namespace nimbra {
namespace {

constexpr int kStarsPerWord = 3;
constexpr IdleHelp kIdleHelp{.remind = 4};
constexpr int kLeastAngle = 60;
constexpr int kMostTilt = 15;
constexpr int kMostTries = 50;
constexpr float kPlateEnds = 100;   // beside the whole word
constexpr Vec2 kEdge{24, 24};       // free beside a part
constexpr Vec2 kButtons{0, 120};    // the lesson's, along the upper edge
constexpr float kBeret = 0.1f;      // above the painter, as a share of his height
// Places tried in FreePlaceNear lie exactly edge to edge with an area. A little less than 1 keeps
// rounding from taking that for covering.
constexpr float kTouching = 0.99f;  // of the way between two middles
constexpr float kScatterSeconds = 0.5f;
constexpr float kHopSeconds = 0.8f;  // of the picture, when its word is whole
constexpr float kSheetSeconds = 0.2f;

Vec2 HalfOf(const SceneObject& thing) { return thing.Size() * Vec2(thing.WorldScale()) / 2.0f; }

Rect AreaOf(const SceneObject& thing) {
  const Vec2 middle(thing.Position()), half = HalfOf(thing);
  return {middle - half, middle + half};
}

}  // namespace

void PhonicsDragModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("Colouring", Colouring)("WordText", WordText)("WordPlate", WordPlate);
  fields("_textRoot", _textRoot)("_targetRoot", _targetRoot)("Item", Item)("StartPos", StartPos);
  fields("Easel", Easel)("Friend", Friend)("Brush", Brush);
  fields("Randius", Randius)("ShowTime", ShowTime);
}

void PhonicsDragModule::OnInit() {
  GameModule::OnInit();
  words_ = LessonContent().GetAllWordIndex();
  TotalStar = kStarsPerWord * std::ssize(words_);
  // RecordOf may give null; SplitOf then returns an empty split, so such a word drops out here
  // too.
  std::erase_if(words_, [this](int word) { return SplitOf(word).Count() == 0; });
  EndUnless(1, "word in parts", words_.size(), Spoken::BothSentences);
  if (!words_.empty()) Colouring->Show(words_.front());
  WaitWhileAway();

  for (PhonicsDragItem* item : Item) {
    item->OnlyWhile = [this] { return TakesMoves(); };
    item->Pressed.Add(this, [this, item] { TeacherSpeakWord(item->Index); });
    item->Released.Add(this, [this, item] { PutUpDeal(*item); });
    item->CutOff.Add(this, [this] { ResectShake(); });
  }
}

PhonicsSplit PhonicsDragModule::SplitOf(int word) const {
  const Lecture::Word* record = RecordOf(word);
  return record ? PhonicsSplit::Of(*record) : PhonicsSplit();
}

// --- The story ---

Routine PhonicsDragModule::Story() {
  Tell(InviteTouch(object, [this](int) -> Invitation {
    for (const PhonicsDragItem* item : Item)
      if (TakesMoves() && item->IsLoose()) return {item->object, item->TargetRect};
    return {};
  }));
  for (const int word : words_) {
    SceneObject* sheet = Colouring->object->Parent();
    // Before the first word CurrentWord is -1 and there is no old sheet to fold away.
    if (CurrentWord >= 0) co_await Tween::Scale(sheet, Vec3(1, 0, 1), kSheetSeconds);
    SetWord(word);
    // Not awaited: the sheet unfolds while the story goes on.
    Tween::Scale(sheet, 1, kSheetSeconds).With(Ease::OutBack);
    if (word == words_.front()) co_await SetTeacherAnimoji("command_sentence");

    SetItemPosition();
    CanShake = true;
    co_await Round(WaitForParts(), {.onReturn = [this] { return ExplainAgain(); }});

    // Set for the reading and the painting, and put back before the next word's round.
    IfAway({.goesOn = true});
    co_await ReadWholeWord();
    ReactTo(true);
    co_await SetImageColor();
    IfAway({});
  }
  HideContentGO();
  ShowSoftly(*Easel, false);  // for the words to hang there
  ShowWordCardOnModulesEnding(false);
  StickerManager::S().ShowCrown();
}

void PhonicsDragModule::SetWord(int word) {
  CurrentWord = word;
  split_ = SplitOf(word);
  Colouring->Show(word);
  WordText->SetText("");
  WordPlate->SetActive(false);
  ReportWord(word);

  // A slot is as wide as its part will be in it.
  for (PhonicsDragItem* item : Item) item->Settle();
  // Settle has just given the parts their placed font size and scale, so the row is laid out with
  // the widths they will have in the slots. The slots copy scale, size and place from it, and this
  // must be done before SetItemPosition makes the parts loose and changes their size.
  _textRoot->Show(split_, object->Parent()->Size().x);
  _targetRoot->SetLocalScale(_textRoot->object->LocalScale());
  for (PhonicsDragItem* item : Item) {
    // A slot without a part in this word is switched off, which also keeps it out of the way in
    // FreePlaceNear.
    item->TargetRect->SetActive(split_.Has(item->Index));
    item->TargetRect->SetSize(item->object->Size());
    item->TargetRect->SetLocalPosition(item->object->LocalPosition());
  }
  _textRoot->object->SetActive(true);
  _targetRoot->SetActive(true);
}

void PhonicsDragModule::SetItemPosition() {
  for (PhonicsDragItem* item : Item) {
    // Reset changes only the look; without CanDrag, which Settle took away, the part would still
    // count as placed.
    item->Reset();
    item->CanDrag = true;
  }
  std::vector<Vec3> places;
  // A list shorter than Item means that a part found no room, and the whole throw is repeated.
  // After 50 such tries the 51st may cover others; it always fills the list, so the loop ends.
  for (int tries = 1; places.size() < Item.size(); ++tries) places = Scatter(tries > kMostTries);
  for (size_t i = 0; i < Item.size(); ++i)
    Tween::Move(Item[i]->object, places[i], kScatterSeconds).With(Ease::InOutBack);
}

// Tilts the parts. Their places end where one found none beside the others, unless it may cover
// them.
std::vector<Vec3> PhonicsDragModule::Scatter(bool mayCover) {
  std::vector<int> angles;
  std::vector<Rect> taken;
  std::vector<Vec3> places;
  for (PhonicsDragItem* item : Item) {
    const int tilt = RandomInt(-kMostTilt, kMostTilt);
    item->object->SetLocalEuler({0, 0, tilt});

    int angle = RandomInt(0, 360);
    while (!IsAngleOK(angle, angles)) angle = RandomInt(0, 360);
    // Each direction taken rules out 119 whole degrees, itself and 59 to either side. Three leave
    // at least 3 of 360, so up to four parts are sure to find one.
    angles.push_back(angle);
    const float turn = glm::radians<float>(angle);
    // Sine for x and cosine for y: 0 degrees is straight up, 90 to the right.
    const Vec3 place = StartPos->ToWorld(Randius * Vec3(std::sin(turn), std::cos(turn), 0));
    const Vec2 half = HalfOf(*item->object);
    const float share = std::abs(std::sin(glm::radians<float>(tilt)));
    // Half the upright box around the tilted part, a little generous because the cosine is taken
    // as 1. Half sizes 2 and 1 at 15 degrees give 2.26 and 1.52, where 2.19 and 1.48 would do.
    const Vec2 tilted = half + share * Vec2(half.y, half.x);
    const std::optional<Vec3> free = FreePlaceNear(place, tilted, taken);
    if (!free && !mayCover) break;
    places.push_back(free.value_or(place));
    const Vec2 middle(places.back());
    // Only parts that the word has block the later ones; the others merely get a place.
    if (split_.Has(item->Index)) taken.push_back({middle - tilted, middle + tilted});
  }
  return places;
}

// A part stays on the screen and beside the easel. Where it would cover the painter, a slot or
// another part, it goes above or below, or else to the easel's other side.
std::optional<Vec3> PhonicsDragModule::FreePlaceNear(Vec3 place, Vec2 half,
                                                     std::vector<Rect> taken) const {
  Rect painter = AreaOf(*Friend->object);
  painter.max.y += kBeret * painter.Size().y;
  taken.push_back(painter);
  for (const SceneObject* slot : _targetRoot->Children())
    if (slot->IsActive()) taken.push_back(AreaOf(*slot));
  // The wished height comes first, then those just above and just below each area. Sorted by their
  // distance from the wish, the first that is free is also the nearest.
  std::vector<float> heights{place.y};
  for (const Rect& area : taken)
    heights.insert(heights.end(), {area.max.y + half.y, area.min.y - half.y});
  std::ranges::sort(heights, {}, [&](float y) { return std::abs(y - place.y); });

  const Rect screen = object->LocalRect();
  // The screen's edges are turned into world units before the half size, which already is in them,
  // comes off.
  const Vec2 least = Vec2(object->ToWorld(Vec3(screen.min + kEdge, 0))) + half;
  const Vec2 most = Vec2(object->ToWorld(Vec3(screen.max - kEdge - kButtons, 0))) - half;
  const float middle = Easel->Position().x;
  // At least half the easel and half the part from the easel's middle, so that they stand side by
  // side; a place farther out keeps its distance.
  const float away = std::max(std::abs(place.x - middle), HalfOf(*Easel).x + half.x);
  const float side = std::copysign(away, place.x - middle);
  // Not std::clamp, which needs ordered bounds: for a part wider than the screen least.x exceeds
  // most.x, and here the left bound then wins.
  const auto within = [&](float x) { return std::max(std::min(x, most.x), least.x); };
  // The side where the part was thrown is tried at all heights before the other one.
  for (const float x : {within(middle + side), within(middle - side)}) {
    for (const float y : heights) {
      const auto covers = [&](const Rect& area) {
        // Two boxes overlap only if their middles are closer than the sum of their halves on both
        // axes.
        const Vec2 apart = glm::abs(Vec2(x, y) - area.Center());
        const Vec2 reach = kTouching * (half + area.Size() / 2.0f);
        return apart.x < reach.x && apart.y < reach.y;
      };
      if (y >= least.y && y <= most.y && std::ranges::none_of(taken, covers))
        return Vec3(x, y, place.z);
    }
  }
  return std::nullopt;
}

bool PhonicsDragModule::IsAngleOK(int angle, const std::vector<int>& taken) {
  return std::ranges::none_of(taken, [angle](int other) {
    // The shorter way round the circle: 350 and 10 are 340 apart by subtraction, but 20 in truth.
    const int apart = std::abs(angle - other);
    return std::min(apart, 360 - apart) < kLeastAngle;
  });
}

// --- While the child drags ---

// The part that was in hand when the child went away may have been the last.
Routine PhonicsDragModule::WaitForParts() {
  if (AllPlaced()) co_return;
  co_await WaitForMove({.after = kIdleHelp, .remind = [this] {
                          // Off since a press, so that the parts don't shake while one is in hand
                          // or its sound is heard.
                          if (!CanShake) return;
                          for (const PhonicsDragItem* item : Item) Tween::Shake(item->object);
                        }});
}

Routine PhonicsDragModule::ExplainAgain() {
  co_await CoroutineSentence("session_rule");
  // Not awaited: the child may already drag while the word is said.
  SayWord(CurrentWord);
  co_await WaitForParts();
}

void PhonicsDragModule::TeacherSpeakWord(int index) {
  CanShake = false;
  SetTeacherAnimojiByID(split_.parts.at(index).animoji);
}

bool PhonicsDragModule::ReadTheSame(const PhonicsDragItem& item,
                                    const PhonicsDragItem& other) const {
  return split_.parts.at(item.Index).letters == split_.parts.at(other.Index).letters;
}

// The part itself, or another with the same letters; but that may be in the child's other hand.
PhonicsDragItem* PhonicsDragModule::PartForSlotUnder(PhonicsDragItem& item) {
  // Starts with the part's own slot, and another must be strictly nearer to win. Thus the nearest
  // slot of equal letters is found first, and only then measured against the snap distance.
  PhonicsDragItem* nearest = &item;
  for (PhonicsDragItem* other : Item)
    if (other->IsLoose() && !other->IsDraging() && ReadTheSame(item, *other) &&
        item.WayToSlot(*other) < item.WayToSlot(*nearest))
      nearest = other;
  return item.WayToSlot(*nearest) < PhonicsDragItem::kSnapDistance ? nearest : nullptr;
}

void PhonicsDragModule::PutUpDeal(PhonicsDragItem& item) {
  if (PhonicsDragItem* placed = PartForSlotUnder(item)) {
    PlaySound("PutDown", 0.2f);
    // Comes before Settle, which moves `placed` off the spot that `item` takes over. With two
    // parts "a", the first dropped on the second's slot sends the second there, while the first
    // lies loose where the second was, and its own slot stays open.
    if (placed != &item) {  // equal parts change places
      item.object->SetPosition(placed->object->Position());
      item.object->SetLocalRotation(placed->object->LocalRotation());
    }
    placed->Settle();
    // Single parts are no move; the wait in WaitForParts ends with the last one.
    if (AllPlaced()) MakeMove();
    return;
  }
  item.GoBack();
  ResectShake();
}

void PhonicsDragModule::ResectShake() {
  CanShake = true;
  RestartIdleClock();
}

void PhonicsDragModule::ItemNoMove() {
  // IsLoose asks for CanDrag, so AllPlaced is true after this as well.
  for (PhonicsDragItem* item : Item) item->CanDrag = false;
}

bool PhonicsDragModule::AllPlaced() const {
  // Inactive parts aren't loose, so a word with fewer parts than Item holds can be finished.
  return std::ranges::none_of(Item, [](const PhonicsDragItem* item) { return item->IsLoose(); });
}

void PhonicsDragModule::ListAnswers(Answers& answers) const {
  for (const PhonicsDragItem* item : Item) {
    if (!item->IsLoose() || !TakesMoves()) continue;
    // Includes the part's own slot, and counts the slot of an equal part as right, just as
    // PartForSlotUnder does.
    for (const PhonicsDragItem* other : Item)
      if (other->IsLoose())
        answers.Drag(item->object, other->TargetRect, ReadTheSame(*item, *other));
  }
}

// --- The reward ---

Routine PhonicsDragModule::ReadWholeWord() {
  EffectManager::S().PlayEffect("card_in_cfx", WordPlate->Parent(), WordPlate->LocalPosition());
  co_await Seconds(0.5f);
  WordText->SetText(NameOf(CurrentWord));
  // The plate follows the word, but no farther than the text's box, plus its ends.
  WordPlate->SetWidth(std::min(WordText->PreferredWidth(), WordText->object->Size().x) +
                      kPlateEnds);
  WordPlate->SetActive(true);
  // Hidden only now that the plate stands, so the word is never gone from view.
  _textRoot->object->SetActive(false);
  _targetRoot->SetActive(false);
  // From() makes 0.85 the start, and the present scale the end.
  Tween::Scale(Colouring->object->Parent(), 0.85f, kHopSeconds).From().With(Ease::OutElastic);
  co_await SayWord(CurrentWord);
}

Routine PhonicsDragModule::SetImageColor() {
  Brush->SetActive(true);
  Friend->Play("paint", true);
  co_await Colouring->ColourIn(ShowTime);
  Brush->SetActive(false);
  Friend->Play("idle", true);
  // A word without an animation keeps its coloured picture as the ending.
  if (!LessonContent().WordSpineExsit(CurrentWord)) co_return;
  Colouring->CartoonImage->Show(CurrentWord);
  co_await Colouring->CartoonImage->Play();
}

}  // namespace nimbra
