/*
 * Simulates a child at play: once a frame, in the Cleanup phase, Live looks at what the stage
 * shows and moves fingers or speaks. The microphone's opened signal only sets the frame in which
 * Speak runs. When the wait between touches is over and the hands are free, Touch picks by kind
 * among the moves that OnOffer collects, and turns to LookForTheWayOn when it could touch nothing.
 * Counters and references to scene objects carry its memory from one touch to the next.
 */
#include "desktop/players/Child.h"

#include <algorithm>
#include <unordered_set>

#include "desktop/host/Microphone.h"
#include "engine/core/Stage.h"
#include "engine/core/World.h"
#include "engine/model/Colliders.h"
#include "engine/ui/Input.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Receivers.h"
#include "nimbra/lesson/dialogs/YesNoPanel.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace desktop {
namespace {

using namespace nimbra;

// In frames.
constexpr int kBeforeSpeaking = 18;
constexpr int kBetweenTouches = 24;
constexpr int kBeforeTheWayOn = 75;

constexpr Finger kThumb = 1;
constexpr Finger kOtherHand = 2;

constexpr char kAge[] = "6";  // all that it can write

constexpr int kMistakesInARow = 3;
constexpr int kTriesAtAWord = 3;
constexpr double kSecondsBetweenPauses = 60;
constexpr double kSecondsOfSulking = 70;
constexpr double kSecondsBetweenQuestions = 2;  // without an offer: what comes then is a new one

// Walks depth first, an object before its children, so the result keeps the order of the scene; a
// hidden object hides its whole branch. Each T has its own set of failed types, which works
// because the cast depends on the component's dynamic type alone.
template <class T>
void AddShown(const SceneObject& object, std::vector<T*>& all) {
  static std::unordered_set<const std::type_info*> others;  // a cast that fails is slow
  if (!object.IsShown()) return;
  for (const auto& owned : object.Components()) {
    Component& component = *owned;
    if (others.contains(&typeid(component))) continue;
    if (T* found = dynamic_cast<T*>(&component)) {
      all.push_back(found);
    } else {
      others.insert(&typeid(component));
    }
  }
  for (int i = 0; i < object.ChildCount(); ++i) AddShown(*object.Child(i), all);
}

template <class T>
std::vector<T*> AllShown() {
  std::vector<T*> all;
  for (const SceneObject* root : World::Current().Roots()) AddShown(*root, all);
  return all;
}

// The running module; outside a lesson, the first screen that asks something.
Object* Activity() {
  if (LessonModule* module = LessonModule::Current()) return module;
  const std::vector<AsksChild*> askers = AllShown<AsksChild>();
  return askers.empty() ? nullptr : dynamic_cast<Object*>(askers.front());
}

// Where a finger finds a thing in a room, past the buttons and panels before it.
std::optional<Vec2> PointOn(const BoxCollider& thing) {
  for (const Vec2 point : PointsInSight(thing)) {
    if (!ObjectAt(point)) return point;
  }
  return {};
}

// Tries a stroke, typing, a collider in the room and then plain interface objects, in that order.
// False sends Answer on to its next move. In a drag onto a collider, only the start is sought as a
// reachable point of the interface.
bool Make(Hand& hand, const Answers::Move& move) {
  if (!move.object) return false;
  if (!move.stroke.empty()) return Now().scale != 0 && hand.Stroke(*move.object, move.stroke);
  if (move.object->Get<InputField>()) return hand.Type(*move.object, kAge);
  if (const BoxCollider* thing = (move.onto ? move.onto : move.object)->Get<BoxCollider>()) {
    const std::optional<Vec2> to = PointOn(*thing);
    const std::optional<Vec2> from = move.onto ? ReachablePoint(*move.object) : to;
    if (from && to) move.onto ? hand.Drag(*from, *to) : hand.Tap(*to);
    return from && to;
  }
  return move.onto ? hand.Drag(*move.object, *move.onto) : hand.Tap(*move.object);
}

// Nothing there takes a press or a drag.
bool IsEmpty(Vec2 spot) {
  SceneObject* hit = ObjectAt(spot);
  return !TakerFrom<PressHandler>(hit) && !TakerFrom<DragHandler>(hit);
}

}  // namespace

// Indexed by the enum's value, so the names must stay in its order; the assertion checks only
// their number. The option --child is matched against them.
const char* ToString(ChildKind kind) {
  constexpr const char* kNames[] = {"right", "wrong", "silent", "random", "two-hands"};
  static_assert(std::size(kNames) == kChildren.size());
  return kNames[static_cast<int>(kind)];
}

std::vector<Answers::Move> OnOffer() {
  Answers answers;
  for (const AsksChild* asker : AllShown<AsksChild>()) asker->ListAnswers(answers);
  return answers.moves;
}

Child::Child(Microphone& microphone, ChildKind kind, uint64_t seed)
    : microphone_(&microphone), kind_(kind), random_(seed), thumb_(kThumb), otherHand_(kOtherHand) {
  // Opened again before the child has spoken, the microphone puts the moment off: opened at frames
  // 100 and 110, it is spoken to once, at 128.
  microphone.opened.Add(this, [this] { speaksAt_ = Now().frame + kBeforeSpeaking; });
  Stage::Current().At(Phase::Cleanup).Add(this, [this] { Live(); });
}

void Child::Live() {
  NoticePause();
  if (Now().frame == speaksAt_) Speak();
  if (kind_ == ChildKind::TwoHands) RestThumb();
  if (Now().frame < touchesAt_ || IsBusy()) return;
  const bool restless = kind_ == ChildKind::Random;
  touchesAt_ = Now().frame + (restless ? random_.Int(2, 2 * kBetweenTouches) : kBetweenTouches);
  Touch();
}

bool Child::IsBusy() const { return Service<Hand>().Busy() || otherHand_.Busy(); }

// It holds the tablet at its left edge.
void Child::RestThumb() {
  const engine::Touch* thumb = Service<Input>().TouchOf(kThumb);
  if ((thumb && thumb->isDown) || thumb_.Busy() || Now().frame % kBetweenTouches != 0) return;
  const Vec2 screen = Stage::Current().ScreenSize();
  for (const float height : {0.3f, 0.5f, 0.1f, 0.7f}) {
    const Vec2 spot = screen * Vec2(0.03f, height);
    if (IsEmpty(spot)) return thumb_.Rest(spot);
  }
}

// While the teacher talks the pause button is all there is to touch. A child that took it each time
// would skip every module from the pause panel, and play none.
void Child::NoticePause() {
  // A stopped clock is read as a pause, and the last thing touched while it ran as the pause
  // button. The exchange clears it, so one pause sets pausedAt_ once.
  if (Now().scale != 0 || !lastTouched_) return;
  pauseButton_ = std::exchange(lastTouched_, nullptr);
  pausedAt_ = Now().time;
}

bool Child::Avoids(SceneObject& object) const {
  if (object.FindAbove<WayOut>()) return true;
  return pauseButton_ == &object && Now().time - pausedAt_ < kSecondsBetweenPauses;
}

void Child::Speak() {
  constexpr ChildKind kMoods[] = {ChildKind::Right, ChildKind::Wrong, ChildKind::Silent};
  const ChildKind mood = kind_ == ChildKind::Random ? kMoods[Pick(std::size(kMoods))] : kind_;
  if (mood == ChildKind::Silent) return;
  if (mood == ChildKind::Wrong) return Mispronounce();
  Declines() ? microphone_->Say("no") : microphone_->SayRight();
}

void Child::Mispronounce() {
  const Microphone::Prompt* prompt = microphone_->Waiting();
  if (!prompt) return;
  // The same word counts up, another starts at 1 again. If the word has phonemes, tries 1 and 2
  // are wrong, 3 is nearly right, 4 and 5 are wrong, 6 is nearly right.
  tries_ = std::exchange(lastSaid_, prompt->text) == prompt->text ? tries_ + 1 : 1;
  const bool nearly = tries_ % kTriesAtAWord == 0 && !prompt->phonemes.empty();
  nearly ? microphone_->SayNearly() : microphone_->SayWrong();
}

// "Again?" has been asked in this module before.
bool Child::Declines() {
  const std::vector<YesNoPanel*> questions = AllShown<YesNoPanel>();
  if (questions.empty()) return false;
  // In a new module or screen the question now shown becomes the first, and is agreed to while it
  // stays in front; a different panel later in the same one is declined.
  if (askedAgainIn_ != Activity()) {
    askedAgainIn_ = Activity();
    firstQuestion_ = questions.front();
  }
  return firstQuestion_ != questions.front();
}

// Adds up, look by look, how long each right object has been on offer; at 70 s the child gives in
// and plays until the activity changes. With looks half a second apart, that is the 140th look
// after the one that first saw the object.
bool Child::GivesIn() {
  const double passed = Now().time - std::exchange(lookedAt_, Now().time);
  // Without the first test, having no activity would equal an empty givenInTo_ and count as given
  // in.
  if (givenInTo_ && givenInTo_ == Activity()) return true;

  const std::vector<Move> moves = OnOffer();
  if (!moves.empty()) offeredAt_ = Now().time;
  if (Now().time - offeredAt_ > kSecondsBetweenQuestions) offers_.clear();
  const auto isListed = [&](const Offer& offer, bool right) {
    return std::ranges::any_of(moves, [&](const Move& move) {
      return move.object == offer.object && move.right == right;
    });
  };
  // An offer that is merely not listed now keeps its seconds but gains none; one that is gone, or
  // listed only as wrong, is dropped.
  std::erase_if(offers_, [&](const Offer& offer) {
    return !offer.object || (isListed(offer, false) && !isListed(offer, true));
  });
  for (Offer& offer : offers_) {
    if (isListed(offer, true)) offer.seconds += passed;
    if (offer.seconds >= kSecondsOfSulking) givenInTo_ = Activity();
  }
  if (givenInTo_ && givenInTo_ == Activity()) {
    offers_.clear();
    return true;
  }
  for (const Move& move : moves) {
    const auto isIt = [&](const Offer& offer) { return offer.object == move.object; };
    if (move.right && std::ranges::none_of(offers_, isIt)) offers_.push_back({move.object});
  }
  return false;
}

void Child::Touch() {
  switch (kind_) {
    case ChildKind::Right:
    case ChildKind::TwoHands:
      if (Answer(!Declines())) return;
      break;
    case ChildKind::Wrong:
      // Three wrong touches raise mistakes_ from 0 to 3, then a right one sets it back to 0. A
      // right one is also tried when no wrong one can be made.
      if ((mistakes_ < kMistakesInARow && Answer(false)) || Answer(true)) return;
      break;
    case ChildKind::Random:
      // Now and then it is right by luck: blind drags would never finish a puzzle.
      if (Pick(4) == 0 ? Answer(true) : TouchAnything()) return;
      break;
    case ChildKind::Silent:
      if (GivesIn() && Answer(!Declines())) return;
      break;
  }
  LookForTheWayOn();
}

bool Child::Answer(bool right) {
  std::vector<Move> moves = OnOffer();
  std::erase_if(moves, [&](const Move& move) {
    return move.right != right || (move.once && std::ranges::count(triedOut_, move.object) > 0);
  });
  // If any move is to be made only once, the listed order stays and the untried ones are gone
  // through in turn; otherwise the list starts at a random place.
  if (std::ranges::none_of(moves, &Move::once))
    std::rotate(moves.begin(), moves.begin() + Pick(moves.size()), moves.end());
  // The search itself acts: Make does the touching, and the first move that succeeds ends it.
  const auto made =
      std::ranges::find_if(moves, [](const Move& move) { return Make(Service<Hand>(), move); });
  if (made == moves.end()) return false;
  if (kind_ == ChildKind::TwoHands && Pick(3) == 0) PlayAlong();
  if (made->once) {
    triedOut_.push_back(made->object);
    wayOn_ = nullptr;  // first it sees what comes of that
  }
  mistakes_ = right ? 0 : mistakes_ + 1;
  return true;
}

// The other hand does anything that is on offer, in the same frames. There is one keyboard.
void Child::PlayAlong() {
  std::vector<Move> moves = OnOffer();
  std::erase_if(moves, [](const Move& move) { return move.object->Get<InputField>(); });
  if (!moves.empty()) Make(otherHand_, moves[Pick(moves.size())]);
}

bool Child::TouchAnything() {
  std::vector<Touchable> things = Touchables();
  for (const BoxCollider* thing : AllShown<BoxCollider>()) {
    if (const auto point = PointOn(*thing)) things.push_back({thing->object, *point});
  }
  std::erase_if(things, [this](const Touchable& thing) { return Avoids(*thing.object); });
  if (things.empty()) return false;

  const Touchable& thing = things[Pick(things.size())];
  // Kept only while the clock runs, or a touch in the pause panel would be mistaken for the pause
  // button.
  if (Now().scale != 0) lastTouched_ = thing.object;
  if (thing.draggable && Pick(4) != 0) {
    const Vec2 screen = Stage::Current().ScreenSize();
    Service<Hand>().Drag(thing.point, {random_.Float(0, screen.x), random_.Float(0, screen.y)});
  } else {
    Service<Hand>().Tap(thing.point);
  }
  return true;
}

// A way on must stay the first reachable one for 75 frames before it is tapped; another button
// starts the count again. With looks at frames 0, 24, 48, 72 and 96, the tap comes at 96.
void Child::LookForTheWayOn() {
  const std::vector<WayOn*> ways = AllShown<WayOn>();
  const auto way = std::ranges::find_if(
      ways, [](const WayOn* way) { return ReachablePoint(*way->object).has_value(); });
  SceneObject* button = way == ways.end() ? nullptr : (*way)->object;
  if (wayOn_ != button) {
    wayOn_ = button;
    wayOnSeenAt_ = Now().frame;
  } else if (button && Now().frame - wayOnSeenAt_ >= kBeforeTheWayOn) {
    Service<Hand>().Tap(*button);
    wayOn_ = nullptr;
  }
}

}  // namespace desktop
