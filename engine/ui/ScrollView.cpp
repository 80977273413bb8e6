/*
 * Moves the content by drag, wheel or call and settles it once a frame. A drag places the content
 * directly, while OnLateUpdate measures its speed; after the release the same method lets that
 * speed run out and draws the content back to what Within allows.
 */
#include "engine/ui/ScrollView.h"

#include "engine/core/Fields.h"

namespace engine {
namespace {

constexpr float kGive = 0.35f;  // of the way that the pointer goes beyond an end
constexpr float kUnitsPerNotch = 90;

// For one frame.
constexpr float kKeptSpeed = 0.92f;
// Beyond an end it is both the share of the way back and the share of the speed that is kept.
constexpr float kSpringBack = 0.35f;
constexpr float kAtRest = 0.5f;

Rect RectIn(const SceneObject& space, const SceneObject& object) {
  const Rect rect = object.LocalRect();
  return {space.ToLocal(object.ToWorld({rect.min, 0})),
          space.ToLocal(object.ToWorld({rect.max, 0}))};
}

}  // namespace

void ScrollView::Describe(Fields& fields) {
  fields("content", Optional(content))("horizontal", horizontal)("vertical", vertical);
}

Vec2 ScrollView::Place() const { return content->LocalPosition(); }

// The nearest place at which the content leaves no gap.
Vec2 ScrollView::Within(Vec2 place) const {
  // For a view from -100 to 0 and content from -300 to 0, y may go from 0 to 200. Smaller content
  // has least above most; the order of min and max then picks most.x, the left, and least.y, the
  // top.
  const Rect view = object->LocalRect(), own = content->LocalRect();
  const Vec2 least = view.max - own.max, most = view.min - own.min;
  return {std::min(std::max(place.x, least.x), most.x),
          std::max(std::min(place.y, most.y), least.y)};
}

void ScrollView::MoveTo(Vec2 place) {
  content->SetAnchoredPosition(content->AnchoredPosition() + (place - Place()) * Axes());
}

void ScrollView::Reveal(const SceneObject& item) {
  if (!content) return;
  const Rect view = object->LocalRect(), rect = RectIn(*object, item);
  const Vec2 way = glm::max(view.min - rect.min, 0.0f) + glm::min(view.max - rect.max, 0.0f);
  velocity_ = Vec2(0);
  MoveTo(Within(Place() + way));
}

bool ScrollView::TakesDrags() const {
  if (!content) return false;
  const Vec2 hidden = (content->Size() - object->Size()) * Axes();
  return hidden.x > 0 || hidden.y > 0;
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
  const std::optional<Vec2> point = event.LocalPoint(*object);
  dragging_ = point.has_value();
  if (!dragging_) return;
  lastPlace_ = Place();
  // Keeps the content from jumping to the pointer.
  grip_ = lastPlace_ - *point;
  velocity_ = Vec2(0);
}

void ScrollView::OnDrag(PointerEvent& event) {
  const std::optional<Vec2> point = event.LocalPoint(*object);
  if (!dragging_ || !content || !point) return;
  const Vec2 wanted = *point + grip_;
  // 100 units beyond an end show as 35.
  MoveTo(Lerp(Within(wanted), wanted, kGive));
}

void ScrollView::OnWheel(Vec2 notches) {
  if (!content) return;
  // Without vertical scrolling, a notch towards the user (y = -1) moves the content 90 units to
  // the left.
  if (!vertical) notches.x -= notches.y;
  velocity_ = Vec2(0);
  MoveTo(Within(Place() - notches * kUnitsPerNotch));
}

void ScrollView::OnLateUpdate() {
  if (!content) return;
  Vec2 place = Place();
  if (dragging_) {
    // Half of the old speed and half of this frame's way: a pointer that rests before the release
    // soon leaves no speed to glide with.
    velocity_ = Lerp(velocity_, place - std::exchange(lastPlace_, place), 0.5f);
    return;
  }
  place += velocity_;
  const Vec2 allowed = Within(place);
  for (int axis = 0; axis < 2; ++axis) {
    const float beyond = place[axis] - allowed[axis];
    // From 10 units beyond it goes to 6.5; the last half unit is taken at once, so that it comes
    // to rest.
    place[axis] -= beyond * (std::abs(beyond) < kAtRest ? 1 : kSpringBack);
    velocity_[axis] *= beyond == 0 ? kKeptSpeed : kSpringBack;
    if (std::abs(velocity_[axis]) < kAtRest) velocity_[axis] = 0;
  }
  MoveTo(place);
}

}  // namespace engine
