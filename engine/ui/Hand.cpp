/*
 * Plays gestures without a person. One half searches the scene for points where a touch would
 * really reach an object, by running the hit test on a few places of its rectangle and then of its
 * children. The other half cuts gestures into small steps in a queue, from which the stage runs
 * one at a time into Input. Points are worked out when a gesture is queued, so an object that
 * moves afterwards isn't followed.
 */
#include "engine/ui/Hand.h"

#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/core/World.h"
#include "engine/draw/View.h"
#include "engine/ui/Control.h"
#include "engine/ui/Input.h"
#include "engine/ui/Receivers.h"

namespace engine {
namespace {

// Where a rectangle is tried, in shares of it: the middle first.
constexpr float kProbes[] = {0.5f, 0.25f, 0.75f, 0.05f, 0.95f};
constexpr float kStride = 0.04f;  // of the screen's height: the most that a stroke moves in a frame

Vec2 ScreenPoint(const SceneObject& object, Vec2 share) {
  const Rect rect = object.LocalRect();
  return ViewOf(object).WorldToScreen(object.ToWorld({rect.min + rect.Size() * share, 0}));
}

// The nearest point that a finger reaches. The screen may have changed since the gesture began.
Vec2 WithinScreen(Vec2 point) {
  // The last pixel is one less than the size: 1079 for a height of 1080. Steps call this when they
  // run, not when they are queued.
  return glm::clamp(point, Vec2(0), Vec2(Stage::Current().ScreenSize()) - 1.0f);
}

// The first point on the object or on a graphic below it where what a touch hits is `wanted`.
std::optional<Vec2> FindPoint(const SceneObject& object, const Scenery& scenery,
                              const std::function<bool(SceneObject* hit)>& wanted) {
  if (!object.IsShown()) return {};
  // The caller's one Scenery serves all hit tests of the search.
  const auto isWanted = [&](Vec2 point) { return wanted(ObjectAt(point, scenery)); };
  if (const Vec2 middle = ScreenCenter(object); isWanted(middle)) return middle;
  // Other places are tried only if the object's own graphic takes hits: 25 points, row by row,
  // which also finds an object whose middle is covered.
  if (const Graphic* graphic = object.Get<Graphic>(); graphic && graphic->raycast) {
    for (float y : kProbes) {
      for (float x : kProbes) {
        if (const Vec2 point = ScreenPoint(object, {x, y}); isWanted(point)) return point;
      }
    }
  }
  for (const SceneObject* child : object.Children()) {
    if (const auto point = FindPoint(*child, scenery, wanted)) return point;
  }
  return {};
}

bool AnswersPresses(const SceneObject& object) {
  return std::ranges::any_of(ReceiversOn<PressHandler>(&object), [](const Component* receiver) {
    const auto* control = dynamic_cast<const Control*>(receiver);
    // A receiver that isn't a control has no lock and counts as willing.
    return !control || control->IsInteractable();
  });
}

bool AnswersDrags(const SceneObject& object) {
  const Control* control = object.Get<Control>();
  return !ReceiversOn<DragHandler>(&object).empty() && (!control || control->IsInteractable());
}

}  // namespace

Vec2 ScreenCenter(const SceneObject& object) { return ScreenPoint(object, Vec2(0.5f)); }

std::optional<Vec2> ReachablePoint(const SceneObject& object) {
  return FindPoint(object, Scenery(),
                   [&](SceneObject* hit) { return hit && hit->IsWithin(&object); });
}

std::vector<Touchable> Touchables() {
  const Scenery scenery;
  std::vector<Touchable> touchables;
  for (SceneObject* root : World::Current().Roots()) {
    for (SceneObject* object : root->Subtree(Among::Shown)) {
      // An object that answers both drags and presses is listed as draggable, and its point is
      // then one where a drag would go to it.
      const bool draggable = AnswersDrags(*object);
      if (!draggable && !AnswersPresses(*object)) continue;
      const auto takerFrom = draggable ? TakerFrom<DragHandler> : TakerFrom<PressHandler>;
      // The taker must be this very object: a point where a child takes the touch itself doesn't
      // count.
      const auto point =
          FindPoint(*object, scenery, [&](SceneObject* hit) { return takerFrom(hit) == object; });
      if (point) touchables.push_back({object, *point, draggable});
    }
  }
  return touchables;
}

Hand::Hand(Finger finger) : finger_(finger) {
  Service<Input>();
  Stage::Current().At(Phase::Messages).Add(this, [this] { Step(); });
}

void Hand::Rest(Vec2 point) { Press(point); }

// With 0 frames Slide adds nothing, which leaves a press and a release in two steps.
void Hand::Tap(Vec2 point) { Drag(point, point, 0); }

void Hand::Drag(Vec2 from, Vec2 to, int frames) {
  Press(from);
  Slide(from, to, frames);
  Release(to);
}

void Hand::Press(Vec2 point) {
  steps_.push_back([=, this] { Service<Input>().Press(WithinScreen(point), finger_); });
}

void Hand::Release(Vec2 point) {
  steps_.push_back([=, this] { Service<Input>().Release(WithinScreen(point), finger_); });
}

void Hand::Slide(Vec2 from, Vec2 to, int frames) {
  // Starts at 1 because the press already stands at `from`, and ends exactly on `to`: from 0 to 80
  // in 8 frames gives 10, 20 and so on up to 80.
  for (int i = 1; i <= frames; ++i) {
    const Vec2 at = Lerp(from, to, float(i) / frames);
    steps_.push_back([=, this] { Service<Input>().Move(WithinScreen(at), finger_); });
  }
}

bool Hand::Tap(const SceneObject& object) {
  const std::optional<Vec2> point = ReachablePoint(object);
  if (point) Tap(*point);
  return point.has_value();
}

bool Hand::Drag(const SceneObject& object, const SceneObject& onto) {
  const std::optional<Vec2> point = ReachablePoint(object);
  // Only the start must be free; the target is its middle, even if something covers it.
  if (point) Drag(*point, ScreenCenter(onto));
  return point.has_value();
}

bool Hand::Stroke(const SceneObject& object, const std::vector<Vec2>& points) {
  if (points.empty() || !object.IsShown()) return false;
  const auto onScreen = [&](Vec2 point) {
    return ViewOf(object).WorldToScreen(object.ToWorld({point, 0}));
  };
  Vec2 at = onScreen(points.front());
  // What is traced may poll the pointer and take no presses itself; a control above it would.
  if (const SceneObject* hit = ObjectAt(at);
      hit && !hit->IsWithin(&object) && hit->FindAbove<Control>()) {
    return false;
  }

  const float stride = Stage::Current().ScreenSize().y * kStride;
  Press(at);
  // The first round goes from the first point to itself, a distance of 0, and adds no steps.
  for (const Vec2 point : points) {
    const Vec2 next = onScreen(point);
    // Rounded up so that no step exceeds the stride: on a screen 1000 high the stride is 40, and
    // 100 pixels take 3 steps.
    Slide(at, next, static_cast<int>(std::ceil(glm::distance(at, next) / stride)));
    at = next;
  }
  Release(at);
  return true;
}

bool Hand::Type(const SceneObject& field, std::string text) {
  // The tap is queued first, so the field has been pressed before the text arrives.
  if (!Tap(field)) return false;
  steps_.push_back([text = std::move(text)] { Service<Input>().Type(text); });
  steps_.push_back([] { Service<Input>().PressKey(Key::Enter); });
  return true;
}

void Hand::Step() {
  if (steps_.empty()) return;
  // Run before it is popped, because popping destroys the function.
  steps_.front()();
  steps_.pop_front();
}

}  // namespace engine
