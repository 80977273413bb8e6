#pragma once

#include <functional>
#include <memory>

#include "engine/core/Completion.h"
#include "engine/core/Math.h"
#include "engine/motion/Ease.h"

namespace engine {

class CanvasGroup;
class Graphic;
class SceneObject;
struct TweenRun;

// Takes one property of an object to a value, in scaled time:
//
//   co_await Tween::Scale(card, 0, 0.5f).From().With(Ease::OutBack);
//   Tween::MoveLocal(hand, {0, 20, 0}, 0.4f).After(1).PingPong();
//
// It runs by itself, also while its target is hidden, and dies silently with the target. When it
// starts it replaces the tween that is moving the same property. This is a handle: an empty one,
// which is what a null target gives, and one whose tween has ended are harmless.
class Tween {
 public:
  enum class Property { Any, Position, Scale, Rotation, Shake, Size, Color, Value };
  static constexpr int kForever = -1;

  Tween() = default;

  static Tween Move(SceneObject* target, Vec3 world, float seconds);
  static Tween MoveLocal(SceneObject* target, Vec3 local, float seconds);
  static Tween MoveAnchored(SceneObject* target, Vec2 anchored, float seconds);
  static Tween MoveBy(SceneObject* target, Vec3 worldOffset, float seconds);
  static Tween Scale(SceneObject* target, Vec3 scale, float seconds);
  static Tween Scale(SceneObject* target, float scale, float seconds);
  static Tween Resize(SceneObject* target, Vec2 size, float seconds);
  // To local angles, the shorter way round; a single number is about z.
  static Tween Rotate(SceneObject* target, Vec3 degrees, float seconds);
  static Tween Rotate(SceneObject* target, float degrees, float seconds);
  static Tween RotateBy(SceneObject* target, Vec3 degrees, float seconds);  // any number of turns
  static Tween RotateBy(SceneObject* target, float degrees, float seconds);
  // Wags about z, ten swings a second, ever less, and ends at the angle at which it began.
  static Tween Shake(SceneObject* target, float degrees = 20, float seconds = 0.5f);
  static Tween Tint(Graphic* target, Color color, float seconds);
  static Tween Fade(Graphic* target, float alpha, float seconds);
  static Tween Fade(CanvasGroup* target, float alpha, float seconds);
  // Any number. These never replace each other.
  static Tween Value(const Object* owner, float from, float to, float seconds,
                     std::function<void(float)> step);

  // --- To be said right away ---

  Tween With(Ease ease) const;
  Tween After(float delay) const;  // until then it leaves the target alone
  Tween From() const;              // puts the target at the value at once, and brings it back
  Tween Loops(int rounds = kForever) const;
  Tween PingPong(int legs = kForever) const;  // there is one leg, there and back are two
  Tween Then(const Object* owner, std::function<void()> action) const;

  Completion Done() const;
  Wait operator co_await() const { return Done().operator co_await(); }
  bool Running() const { return !Done().Ended(); }

  // Ends the tweens of an object and of its components, or the values of an owner. It leaves the
  // target where it is and reports nothing.
  static void KillAll(const Object* target, Property property = Property::Any);

 private:
  friend struct TweenRun;
  explicit Tween(std::shared_ptr<TweenRun> run) : run_(std::move(run)) {}

  std::shared_ptr<TweenRun> run_;
};

}  // namespace engine
