/*
 * Changes properties over time. The factories describe a property by a function that reads it and
 * one that writes it, TweenRun::Start hands that to the Tweens service, and the returned handle
 * shares the run so that With, After and the like can still adjust it. Once a frame, Step begins
 * the runs that are due, ending older ones on the same property, then advances them and drops
 * those that have ended. The start value is read when a run begins, not when it is made, unless
 * From asks for it earlier.
 */
#include "engine/motion/Tween.h"

#include <numbers>
#include <optional>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Graphic.h"

namespace engine {

using Property = Tween::Property;

namespace {

// Unused places are 0 and stay 0 on the way, so one interpolation serves all types; the writers
// take back only what they need.
Vec4 Widen(float value) { return {value, 0, 0, 0}; }
Vec4 Widen(Vec2 value) { return {value, 0, 0}; }
Vec4 Widen(Vec3 value) { return {value, 0}; }
Vec4 Widen(Color value) { return {value.r, value.g, value.b, value.a}; }

// Where places of the world lie in an object's parent, as they do now.
class Surroundings {
 public:
  // Needs a parent. Three sampled points, the world's origin and one unit along x and y, describe
  // the whole mapping; origin_ must be declared first, as the other two subtract it.
  explicit Surroundings(SceneObject& object)
      : object(&object),
        origin_(In(object, {0, 0, 0})),
        right_(In(object, {1, 0, 0}) - origin_),
        up_(In(object, {0, 1, 0}) - origin_),
        anchor_(Vec2(object.LocalPosition()) - object.AnchoredPosition()) {}

  // With origin (10, 0), right (100, 0), up (0, 100) and anchor (5, 0), the world's (2, 3) lies at
  // (210, 300) in the parent and is anchored at (205, 300).
  Vec4 Anchored(Vec4 world) const {
    return Widen(origin_ + right_ * world.x + up_ * world.y - anchor_);
  }

  SceneObject* object;

 private:
  static Vec2 In(const SceneObject& object, Vec3 world) {
    return Vec2(object.Parent()->ToLocal(world));
  }

  Vec2 origin_, right_, up_, anchor_;
};

}  // namespace

// Every property travels as four numbers.
struct TweenRun {
  // Decides what FindEnds does: Absolute takes `to` as it is, Relative adds the start to it,
  // NearestAngle moves the start by whole turns.
  enum class Goal { Absolute, Relative, NearestAngle };

  Property property;
  float seconds;
  // For a relative goal this is an offset until FindEnds has made it a value.
  Vec4 to;
  std::function<Vec4()> read;
  std::function<void(Vec4)> write;
  Goal goal = Goal::Absolute;
  std::function<float(float)> shape;  // in place of the easing

  Ref<const Object> target;
  const Object* carrier = nullptr;  // the target's scene object; only ever compared
  Ease ease = DefaultEase();
  double delay = 0;
  // Negative goes on for ever; 0 counts as one.
  int rounds = 1;
  bool pingPong = false;

  std::optional<Surroundings> surroundings;  // of what moves through the world on a canvas

  Vec4 from{0};
  // Apart from `begun`, because From needs the ends before the run begins.
  bool hasEnds = false;
  bool begun = false;
  // Counts the delay too.
  double elapsed = 0;
  Completion done = Completion::Pending();

  static Tween Start(const Object* target, TweenRun run);
  bool Going() const { return target && !done.Ended(); }
  void FindEnds();
  void Surround(SceneObject& object);
  void KeepToSurroundings();
  void Show(float share) const;
};

namespace {

// Frame lengths don't add up exactly, and an end must not slip into the next frame for that.
constexpr double kSlack = 1e-4;
constexpr float kSwingsPerSecond = 10;

class Tweens : public Object {
 public:
  Tweens() {
    Stage::Current().At(Phase::Motion).Add(this, [this] { Step(); });
    Stage::Current().screenResized.Add(this, [this] {
      for (const auto& run : runs) run->KeepToSurroundings();
    });
  }

  std::vector<std::shared_ptr<TweenRun>> runs;

 private:
  void Step() {
    // By index: a callback may add tweens, which then start in the next frame.
    const size_t count = Now().delta > 0 ? runs.size() : 0;
    // All undelayed runs begin before any advances, so those they replace write nothing more in
    // this frame. Of two new ones for the same property, the later wins.
    for (size_t i = 0; i < count; ++i) {
      if (runs[i]->delay <= 0) Begin(*runs[i]);
    }
    for (size_t i = 0; i < count; ++i) Advance(*runs[i]);
    for (const auto& run : runs) {
      if (!run->target) run->done.Cancel();
    }
    // Runs are removed only here; elsewhere they are just cancelled, so no loop over them loses
    // its place.
    std::erase_if(runs, [](const auto& run) { return run->done.Ended(); });
  }

  void Begin(TweenRun& run) {
    if (run.begun || !run.Going()) return;
    // The run itself is passed over, as it hasn't begun. So is one still waiting out its delay,
    // which will replace this run when its time comes.
    for (const auto& old : runs) {
      if (!old->begun || old->property != run.property || run.property == Property::Value) continue;
      if (old->target.Get() != run.target.Get() || !old->Going()) continue;
      // At share 1 a shake's shape is 0, which writes the angle it started from.
      if (old->property == Property::Shake) old->Show(1);  // or the target would stay askew
      old->done.Cancel();
    }
    run.begun = true;
    // Read after the older run was ended, so the way starts where that one left the target.
    run.FindEnds();
  }

  void Advance(TweenRun& run) {
    if (!run.Going()) return;
    run.elapsed += Now().delta;
    // What a frame overshoots the delay by isn't lost: after a delay of 1, a frame ending at 1.2
    // shows the tween 0.2 seconds in.
    const double time = run.elapsed - run.delay;
    if (time < kSlack && run.delay > 0) return;
    Begin(run);

    // A length of 0 can't repeat for ever; it is over at once, which also avoids the division by
    // it below.
    const bool endless = run.rounds < 0 && run.seconds > 0;
    const int rounds = std::max(run.rounds, 1);
    const bool over = !endless && time + kSlack >= double(run.seconds) * rounds;
    // With 0.4 seconds and 3 rounds, time 0.9 is 2.25 lengths: round 2, counted from 0, at share
    // 0.25. At the end the last round is held at share 1 instead of a new one starting.
    const double round = over ? rounds - 1 : std::floor(time / run.seconds);
    const float share = over ? 1 : static_cast<float>(time / run.seconds - round);
    // Odd legs run backwards, so two legs end at the start value.
    run.Show(run.pingPong && std::fmod(round, 2) == 1 ? 1 - share : share);
    // Writing may have destroyed the target; Step then cancels the run instead.
    if (over && run.target) run.done.Complete();
  }
};

// The functions hold the bare pointer, which is sound because Going checks the target before they
// are called. For a null target Start drops them unused.
template <class T>
Tween Place(SceneObject* target, Property property, T (SceneObject::*get)() const,
            void (SceneObject::*set)(T), T to, float seconds,
            TweenRun::Goal goal = TweenRun::Goal::Absolute) {
  return TweenRun::Start(target,
                         {property, seconds, Widen(to), [=] { return Widen((target->*get)()); },
                          [=](Vec4 value) { (target->*set)(T(value)); }, goal});
}

// Shares Property::Color with Tint, so a fade and a tint of the same target replace each other.
// The reference must be to a member of `target`, which keeps it valid as long as the run is going.
Tween Alpha(Component* target, float& alpha, float to, float seconds) {
  return TweenRun::Start(target,
                         {Property::Color, seconds, Widen(to), [&alpha] { return Widen(alpha); },
                          [&alpha](Vec4 value) { alpha = value.x; }});
}

}  // namespace

Tween TweenRun::Start(const Object* target, TweenRun run) {
  if (!target) return {};
  const auto* component = dynamic_cast<const Component*>(target);
  if (!(run.seconds > 0)) run.seconds = 0;  // also the 0 / 0 of a way by its speed
  run.target = target;
  // Lets KillAll on a scene object reach the tweens of its components.
  run.carrier = component ? component->object : target;
  return Tween(Service<Tweens>().runs.emplace_back(std::make_shared<TweenRun>(std::move(run))));
}

void TweenRun::FindEnds() {
  if (std::exchange(hasEnds, true)) return;
  from = read();
  if (goal == Goal::Relative) to += from;
  // Each angle goes the short way: from 350 to 10 the start becomes -10, so it turns by 20 and not
  // by -340.
  if (goal == Goal::NearestAngle) from += 360.0f * glm::round((to - from) / 360.0f);
}

// Only below a canvas; elsewhere a tween keeps to its place in the world.
void TweenRun::Surround(SceneObject& object) {
  if (object.Parent() && object.Parent()->FindAbove<Canvas>()) surroundings.emplace(object);
}

// The screen has changed its shape, and places of the world mean others now.
void TweenRun::KeepToSurroundings() {
  // A relative goal without its ends is still an offset and no place that could be converted.
  if (!surroundings || !Going() || (goal == Goal::Relative && !hasEnds)) return;
  to = surroundings->Anchored(to);
  if (hasEnds) from = surroundings->Anchored(from);
  SceneObject* object = surroundings->object;
  // Both ends are anchored positions now, so reading and writing must follow. Dropping the
  // surroundings afterwards keeps a later resize from converting them twice.
  read = [object] { return Widen(object->AnchoredPosition()); };
  write = [object](Vec4 place) { object->SetAnchoredPosition(Vec2(place)); };
  surroundings.reset();
}

void TweenRun::Show(float share) const {
  const float way = shape ? shape(share) : Eased(ease, share);
  // The end is written as it was given, free of rounding.
  Guarded([&] { write(way == 1 ? to : from + (to - from) * way); });
}

Tween Tween::Move(SceneObject* target, Vec3 world, float seconds) {
  const Tween tween = Place(target, Property::Position, &SceneObject::Position,
                            &SceneObject::SetPosition, world, seconds);
  if (tween.run_) tween.run_->Surround(*target);
  return tween;
}

// Shares Property::Position with the other moves, so they replace each other although they count
// in different spaces.
Tween Tween::MoveLocal(SceneObject* target, Vec3 local, float seconds) {
  return Place(target, Property::Position, &SceneObject::LocalPosition,
               &SceneObject::SetLocalPosition, local, seconds);
}

Tween Tween::MoveAnchored(SceneObject* target, Vec2 anchored, float seconds) {
  return Place(target, Property::Position, &SceneObject::AnchoredPosition,
               &SceneObject::SetAnchoredPosition, anchored, seconds);
}

Tween Tween::MoveBy(SceneObject* target, Vec3 worldOffset, float seconds) {
  const Tween tween =
      Place(target, Property::Position, &SceneObject::Position, &SceneObject::SetPosition,
            worldOffset, seconds, TweenRun::Goal::Relative);
  if (tween.run_) tween.run_->Surround(*target);
  return tween;
}

Tween Tween::Scale(SceneObject* target, Vec3 scale, float seconds) {
  return Place(target, Property::Scale, &SceneObject::LocalScale, &SceneObject::SetLocalScale,
               scale, seconds);
}

Tween Tween::Scale(SceneObject* target, float scale, float seconds) {
  return Scale(target, Vec3(scale), seconds);
}

Tween Tween::Resize(SceneObject* target, Vec2 size, float seconds) {
  return Place(target, Property::Size, &SceneObject::Size, &SceneObject::SetSize, size, seconds);
}

Tween Tween::Rotate(SceneObject* target, Vec3 degrees, float seconds) {
  return Place(target, Property::Rotation, &SceneObject::LocalEuler, &SceneObject::SetLocalEuler,
               degrees, seconds, TweenRun::Goal::NearestAngle);
}

// Sets x and y to go to 0 as well, so a tilted object is straightened; RotateBy with one number
// keeps them.
Tween Tween::Rotate(SceneObject* target, float degrees, float seconds) {
  return Rotate(target, {0, 0, degrees}, seconds);
}

Tween Tween::RotateBy(SceneObject* target, Vec3 degrees, float seconds) {
  return Place(target, Property::Rotation, &SceneObject::LocalEuler, &SceneObject::SetLocalEuler,
               degrees, seconds, TweenRun::Goal::Relative);
}

Tween Tween::RotateBy(SceneObject* target, float degrees, float seconds) {
  return RotateBy(target, {0, 0, degrees}, seconds);
}

Tween Tween::Shake(SceneObject* target, float degrees, float seconds) {
  const Tween tween = RotateBy(target, degrees, seconds);
  if (!tween.run_) return tween;
  // A property of its own, so that a shake and a rotation don't end each other.
  tween.run_->property = Property::Shake;
  // The shape is a share of `degrees`: 20 degrees over 0.5 seconds make 5 swings, with 18 degrees
  // at share 0.1 and -14 at share 0.3. Very short shakes still get two swings, one to each side.
  tween.run_->shape = [swings = std::max(2.0f, seconds * kSwingsPerSecond)](float share) {
    return std::sin(share * swings * std::numbers::pi_v<float>) * (1 - share);
  };
  return tween;
}

Tween Tween::Tint(Graphic* target, Color color, float seconds) {
  return TweenRun::Start(
      target, {Property::Color, seconds, Widen(color), [target] { return Widen(target->color); },
               [target](Vec4 v) {
                 target->color = {v.r, v.g, v.b, v.a};
               }});
}

Tween Tween::Fade(Graphic* target, float alpha, float seconds) {
  // The null check has to come first, as the alpha is taken by reference before Start could check.
  return target ? Alpha(target, target->color.a, alpha, seconds) : Tween();
}

Tween Tween::Fade(CanvasGroup* target, float alpha, float seconds) {
  return target ? Alpha(target, target->alpha, alpha, seconds) : Tween();
}

// The owner only bounds the lifetime; a null one means that `step` is never called.
Tween Tween::Value(const Object* owner, float from, float to, float seconds,
                   std::function<void(float)> step) {
  return TweenRun::Start(owner,
                         {Property::Value, seconds, Widen(to), [from] { return Widen(from); },
                          [step = std::move(step)](Vec4 value) { step(value.x); }});
}

Tween Tween::With(Ease ease) const {
  // Default leaves the easing that was current when the tween was made.
  if (run_ && ease != Ease::Default) run_->ease = ease;
  return *this;
}

Tween Tween::After(float delay) const {
  if (run_) run_->delay = delay > 0 ? delay : 0;
  return *this;
}

Tween Tween::From() const {
  if (!run_ || !run_->Going()) return *this;
  // Takes the present value as the start and makes a relative goal absolute, so the swap is of two
  // real values: a card at scale 1 tweened to 0 now goes from 0 to 1. Begin won't read the ends
  // again.
  run_->FindEnds();
  std::swap(run_->from, run_->to);
  run_->Show(0);
  return *this;
}

Tween Tween::Loops(int rounds) const {
  if (run_) run_->rounds = rounds;
  return *this;
}

Tween Tween::PingPong(int legs) const {
  if (run_) run_->pingPong = true;
  return Loops(legs);
}

Tween Tween::Then(const Object* owner, std::function<void()> action) const {
  Done().Then(owner, std::move(action));
  return *this;
}

Completion Tween::Done() const { return run_ ? run_->done : Completion(); }

// Only marks the runs as ended; the next Step that advances time removes them.
void Tween::KillAll(const Object* target, Property property) {
  for (const auto& run : Service<Tweens>().runs) {
    if (run->target.Get() != target && run->carrier != target) continue;
    if (property == Property::Any || property == run->property) run->done.Cancel();
  }
}

}  // namespace engine
