#include "nimbra/lesson/show/Herald.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/show/InView.h"
#include "nimbra/lesson/show/Places.h"

namespace nimbra {
namespace {

constexpr float kFloor = 70;       // above the lower edge, where the place has no other
constexpr float kHeight = 126;     // of his middle above his feet
constexpr float kHalfWidth = 190;  // with his flag
constexpr float kBeside = 410;     // from the middle: between the title and what stands in a corner
constexpr float kStroll = 900, kDash = 1900;  // a second
constexpr float kLeapSeconds = 0.5f, kFallSeconds = 0.3f;
constexpr float kPatience = 4;  // he waits no longer for something to come
constexpr float kGlance = 0.05f;
constexpr float kHigh = 140;    // above the middle
constexpr float kComing = 400;  // outside: a large thing shows its edge

// Also in a game's own costume: each of them knows his moves.
bool IsMascot(const SkeletonView* figure) { return figure->Has("parade"); }

}  // namespace

// What he does around the title, one after the other.
struct Herald::Trick {
  Vec2 place;  // in shares of the title's size, from its middle; on the floor when `y` is 0
  const char* animation;
  float seconds;
  bool behind = false;
};

void Herald::Describe(Fields& fields) { fields("Body", Body)("Figure", Figure); }

Herald& Herald::OfLesson() { return *LessonPanel::OfLesson()->object->FindBelow<Herald>(); }

void Herald::OnCreate() {
  LessonPanel::OfLesson()->beforeSplit.Add(this, [this](float widerBy) { KeepPlace(widerBy / 2); });
}

void Herald::Come(float delay) {
  if (part_ == Part::Playing && routine_.Running()) return;
  object->SetActive(true);
  Begin(Part::Playing, Play(delay));
}

void Herald::PlayAround(SceneObject* title) {
  title_ = title;
  PlaysAlready() ? Leave() : Come();
}

void Herald::MakeWay(SceneObject& module) {
  if (part_ != Part::Playing) return;
  PlaysSoon(module, Among::All) ? Begin(Part::Leaving, RunOff(nullptr))
                                : Begin(Part::Waiting, StepAside());
}

void Herald::LeaveTo(SceneObject* module) {
  if (part_ == Part::Playing || part_ == Part::Waiting) Begin(Part::Leaving, RunOff(module));
}

void Herald::Leave() { LeaveTo(nullptr); }

void Herald::KeepPlace(float aside) {
  if (part_ != Part::Playing || !routine_.Running()) return;
  Body->SetLocalPosition(Body->LocalPosition() - Vec3(aside, 0, 0));
  Begin(Part::Playing, PlayTricks());
}

void Herald::Begin(Part part, Routine routine) {
  routine_.Stop();
  part_ = part;
  routine_ = StartRoutine(std::move(routine));
}

// --- His parts ---

Routine Herald::Play(float delay) {
  StandBehind(false);
  Body->SetLocalPosition(Vec3(Floor(-Outside()), 0));
  co_await Seconds(delay);
  co_await PlayTricks();
}

Routine Herald::PlayTricks() {
  static constexpr Trick kTricks[] = {
      {{-1, 0}, "wave", 1.6f},
      {{0.4f, 0.285f}, "wave-aloft", 2.4f, true},
      {{1, 0}, "wave", 1.6f},
      {{0.43f, 0.25f}, "dance-aloft", 2.4f},
      {{-0.43f, 0.25f}, "wave-aloft", 1.6f},
      {{-1, 0}, "dance", 2.4f},
  };
  co_await RunTo(-kBeside, kStroll);
  for (;;) {
    for (const Trick& trick : kTricks) co_await Do(trick);
  }
}

Routine Herald::StepAside() {
  co_await ComeDown();
  co_await RunTo(-kBeside, kDash);
  Face(1);
  Figure->Play("wave", true);
}

Routine Herald::RunOff(Ref<SceneObject> module) {
  const int before = module ? ThingsToSee(*module) : 0;
  for (float waited = 0; module && waited < kPatience; waited += kGlance) {
    co_await Seconds(kGlance);
    if (module && (ThingsToSee(*module) > before || PlaysSoon(*module, Among::Shown))) break;
  }
  co_await ComeDown();
  co_await RunTo(-Outside(), kDash);
  part_ = Part::Away;
  object->SetActive(false);
}

Routine Herald::Do(const Trick& trick) {
  const Vec2 size = title_ ? title_->Size() : Vec2(800);
  const bool onFloor = trick.place.y == 0;
  const Vec2 place = onFloor ? Floor(trick.place.x * kBeside) : trick.place * size;
  if (onFloor && IsOnFloor()) {
    co_await RunTo(place.x, kStroll);
  } else {
    // Behind a module with scenery of its own nobody would see him.
    StandBehind(trick.behind && !Places::OfLesson()->IsCovered());
    co_await LeapTo(place, 140, kLeapSeconds);
  }
  Face(-place.x);
  Figure->Play(trick.animation, true);
  co_await Seconds(trick.seconds);
}

// --- What else there is to see ---

bool Herald::PlaysAlready() const {
  SceneObject* stage = object->Parent()->Parent();
  return std::ranges::any_of(stage->FindAllBelow<SkeletonView>(Among::Shown), [&](const auto* it) {
    return it != Figure && it->GetSkeleton() == Figure->GetSkeleton();
  });
}

bool Herald::PlaysSoon(SceneObject& module, Among among) const {
  const Vec2 reach = object->Size() / 2.0f + kHalfWidth;
  return std::ranges::any_of(module.FindAllBelow<SkeletonView>(among), [&](const auto* figure) {
    const Vec2 at = glm::abs(Vec2(object->ToLocal(figure->object->ToWorld(Vec3(0)))));
    return IsMascot(figure) && at.x < reach.x && at.y < reach.y;
  });
}

// What ends high above is a title or a cloud.
int Herald::ThingsToSee(SceneObject& module) const {
  return std::ranges::count_if(ThingsInView(module, *object, kComing),
                               [](const Rect& thing) { return thing.min.y < kHigh; });
}

// --- His ways ---

Routine Herald::RunTo(float x, float speed) {
  const float from = Body->LocalPosition().x;
  if (from == x) co_return;
  Face(x - from);
  Figure->Play("parade", true);
  co_await Over(std::abs(x - from) / speed, [this, from, x](float share) {
    Body->SetLocalPosition(Vec3(Floor(Lerp(from, x, share)), 0));
  });
  HoldOn();
}

Routine Herald::LeapTo(Vec2 place, float height, float seconds) {
  const Vec2 from = Vec2(Body->LocalPosition());
  Face(place.x - from.x);
  Figure->Play("leap", true);
  co_await Over(seconds, [=, this](float share) {
    const Vec2 straight = from + (place - from) * share;
    Body->SetLocalPosition({straight.x, straight.y + 4 * share * (1 - share) * height, 0});
  });
  HoldOn();
}

// To the floor or to the title, whichever he stands on, as the screen changes.
void Herald::HoldOn() {
  const Vec3 place = Body->LocalPosition();
  const Vec2 ground{0.5f, IsOnFloor() ? std::max(Places::OfLesson()->Present().Floor, 0.0f) : 0.5f};
  Body->SetAnchors(ground, ground);
  Body->SetLocalPosition(place);
}

Routine Herald::ComeDown() {
  if (!IsOnFloor()) co_await LeapTo(Floor(Body->LocalPosition().x), 0, kFallSeconds);
  StandBehind(false);
}

void Herald::Face(float x) { Body->SetLocalScale({x < 0 ? -1 : 1, 1, 1}); }

void Herald::StandBehind(bool behind) { behind ? object->MoveToFirst() : object->MoveToLast(); }

bool Herald::IsOnFloor() const { return std::abs(Body->LocalPosition().y - Floor(0).y) < 1; }

Vec2 Herald::Floor(float x) const {
  const float height = object->Size().y;
  const float share = Places::OfLesson()->Present().Floor;
  return {x, (share > 0 ? share * height : kFloor) + kHeight - height / 2};
}

float Herald::Outside() const { return object->Size().x / 2 + kHalfWidth; }

}  // namespace nimbra
