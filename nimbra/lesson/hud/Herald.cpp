/*
 * Moves the mascot about a title while a lesson waits, and takes him away when there is something
 * else to see. At most one routine drives him at a time: Begin stops the old one, notes the new
 * part and starts the next. The public calls check the current part first, so a call that doesn't
 * fit it changes nothing. Play loops until another part replaces it, while RunOff ends by itself
 * and hides the object.
 */
#include "nimbra/lesson/hud/Herald.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/lesson/LessonManager.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/parts/InView.h"

namespace nimbra {
namespace {

constexpr float kFloor = 196;                 // from the lower edge to his middle
constexpr float kHalfWidth = 190;             // with his flag
constexpr float kBeside = 530;                // from the middle: the title stands there
constexpr float kStroll = 900, kDash = 1500;  // a second
constexpr float kLeapSeconds = 0.5f;
constexpr float kPatience = 4;  // he waits no longer for something to come
constexpr float kGlance = 0.1f;
constexpr float kHigh = 140;  // above the middle

}  // namespace

// What he does around the title, one after the other.
struct Herald::Trick {
  Vec2 place;  // in shares of the title's size, from its middle; on the floor when `y` is 0
  const char* animation;
  float seconds;
  bool behind = false;
};

void Herald::Describe(Fields& fields) { fields("Body", Body)("Figure", Figure); }

Herald& Herald::OfLesson() { return *LessonManager::S().lessonPanel->object->FindBelow<Herald>(); }

void Herald::Come(float delay) {
  // A second call doesn't restart his act. From any other part, even while he is running off, he
  // starts anew from outside.
  if (part_ == Part::Playing) return;
  object->SetActive(true);
  Begin(Part::Playing, Play(delay));
}

void Herald::PlayAround(SceneObject* title) {
  title_ = title;
  // He gives way if the same figure is already in the scene, so that it isn't seen twice.
  PlaysAlready() ? Leave() : Come();
}

void Herald::ShowTheWay() {
  if (part_ == Part::Playing) Begin(Part::Showing, Show());
}

void Herald::LeaveTo(SceneObject* module) {
  if (part_ == Part::Playing || part_ == Part::Showing) Begin(Part::Leaving, RunOff(module));
}

void Herald::Leave() { LeaveTo(nullptr); }

void Herald::Begin(Part part, Routine routine) {
  routine_.Stop();
  part_ = part;
  // A trick may have been broken off while he stood behind the title, so each part begins with him
  // in front.
  StandBehind(false);
  routine_ = StartRoutine(std::move(routine));
}

// --- His parts ---

Routine Herald::Play(float delay) {
  static constexpr Trick kTricks[] = {
      {{-1, 0}, "wave", 1.6f},         {{0.3f, 0.42f}, "wave", 2.4f, true},
      {{1, 0}, "wave", 1.6f},          {{0.43f, 0.25f}, "dance", 2.4f},
      {{-0.43f, 0.25f}, "wave", 1.6f}, {{-1, 0}, "dance", 2.4f},
  };
  // Placed beyond the left edge before the delay, so he isn't seen standing still while it runs.
  Body->SetLocalPosition(Vec3(Floor(-Outside()), 0));
  co_await Seconds(delay);
  co_await RunTo(-kBeside, kStroll);
  for (;;) {
    for (const Trick& trick : kTricks) co_await Do(trick);
  }
}

Routine Herald::Show() {
  co_await LeapTo(Floor(0), 160);
  Face(1);
  Figure->Play("wave", true);
}

Routine Herald::RunOff(Ref<SceneObject> module) {
  // The count taken now is the mark: he goes when more than this is in view, or after 4 seconds.
  // Without a module he goes at once.
  const int before = module ? ThingsToSee(*module) : 0;
  for (float waited = 0; module && waited < kPatience; waited += kGlance) {
    co_await Seconds(kGlance);
    // The module may be destroyed during the wait, so the reference is tested again before it is
    // used.
    if (module && ThingsToSee(*module) > before) break;
  }
  // He may have been stopped in the middle of a leap or up on the title; the run needs him on the
  // floor.
  Body->SetLocalPosition(Vec3(Floor(Body->LocalPosition().x), 0));
  co_await RunTo(-Outside(), kDash);
  part_ = Part::Away;
  object->SetActive(false);
}

Routine Herald::Do(const Trick& trick) {
  const Vec2 size = title_ ? title_->Size() : Vec2(800);
  // On the floor, x counts in steps of 530 from the middle, whatever the title's size. Elsewhere
  // both values are shares of the title: {0.3, 0.42} of the assumed 800 by 800 is {240, 336}.
  const bool onFloor = trick.place.y == 0;
  const Vec2 place = onFloor ? Floor(trick.place.x * kBeside) : trick.place * size;
  // He runs if he is already down, within one unit, and leaps if he has to change height.
  if (onFloor && std::abs(Body->LocalPosition().y - place.y) < 1) {
    co_await RunTo(place.x, kStroll);
  } else {
    StandBehind(trick.behind);
    co_await LeapTo(place, 140);
  }
  // Turns him towards the middle: at -530 he looks right.
  Face(-place.x);
  Figure->Play(trick.animation, true);
  co_await Seconds(trick.seconds);
}

// --- What else there is to see ---

bool Herald::PlaysAlready() const {
  SceneObject* stage = object->Parent()->Parent();
  return std::ranges::any_of(stage->FindAllBelow<SkeletonView>(Among::Shown), [&](const auto* it) {
    // His own figure is shown as well while he acts, so it is left out of the search.
    return it != Figure && it->GetSkeleton() == Figure->GetSkeleton();
  });
}

// What ends high above is a title or a cloud.
int Herald::ThingsToSee(SceneObject& module) const {
  return std::ranges::count_if(ThingsInView(module, *object),
                               [](const Rect& thing) { return thing.min.y < kHigh; });
}

// --- His ways ---

Routine Herald::RunTo(float x, float speed) {
  const float from = Body->LocalPosition().x;
  if (from == x) co_return;
  Face(x - from);
  Figure->Play("parade", true);
  // At 900 a second, the way from -530 to 530 takes about 1.2 seconds.
  co_await Over(std::abs(x - from) / speed, [this, from, x](float share) {
    Body->SetLocalPosition(Vec3(Floor(Lerp(from, x, share)), 0));
  });
}

Routine Herald::LeapTo(Vec2 place, float height) {
  const Vec2 from = Vec2(Body->LocalPosition());
  Face(place.x - from.x);
  Figure->Play("jump");
  co_await Over(kLeapSeconds, [=, this](float share) {
    const Vec2 straight = from + (place - from) * share;
    // The arc is added to the straight way: nothing at either end, the full height halfway.
    Body->SetLocalPosition({straight.x, straight.y + 4 * share * (1 - share) * height, 0});
  });
}

void Herald::Face(float x) { Body->SetLocalScale({x < 0 ? -1 : 1, 1, 1}); }

void Herald::StandBehind(bool behind) { behind ? object->MoveToFirst() : object->MoveToLast(); }

// On an area 1080 high the floor is at 196 - 540 = -344 from the middle.
Vec2 Herald::Floor(float x) const { return {x, kFloor - object->Size().y / 2}; }

float Herald::Outside() const { return object->Size().x / 2 + kHalfWidth; }

}  // namespace nimbra
