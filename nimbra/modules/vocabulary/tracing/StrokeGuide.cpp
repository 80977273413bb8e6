#include "nimbra/modules/vocabulary/tracing/StrokeGuide.h"

#include <limits>

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Input.h"
#include "nimbra/modules/vocabulary/tracing/DrawImageGraphic.h"
#include "nimbra/modules/vocabulary/tracing/LetterDraw.h"

namespace nimbra {
namespace {

constexpr float kPaleness = 0.6f;
constexpr float kLookAhead = 130;  // on a curve
constexpr float kPatience = 0.8f;  // a child who begins at once needs no friend
constexpr float kEvery = 8;
constexpr float kWaySeconds = 0.4f;  // between its home and the letter
constexpr float kDrawingSpeed = 500;
constexpr float kDrawingScale = 0.7f;  // of the friend, whose head else leaves the screen

}  // namespace

void StrokeGuide::Describe(Fields& fields) { fields("Start", Start)("Friend", Friend); }

void StrokeGuide::Lead(LetterDraw* stroke, bool isNew) {
  if (!trail_) {
    trail_ = SceneObject::Make("Trail", object)->Add<DrawImageGraphic>();
    trail_->object->MoveToFirst();
    home_ = Friend->AnchoredPosition();
  }
  trail_->points = stroke->DrawGrphic->points;  // the child's pen, with no line yet
  trail_->color = Lerp(stroke->DrawGrphic->color, kWhite, kPaleness);
  stroke_ = stroke;
  patience_ = isNew ? kPatience : kEvery;

  if (start_) start_->Destroy();
  start_ = Start->Clone(stroke->object);
  start_->MoveToFirst();  // below its stars, and above the strokes that are written
  PointAlong(stroke->Road());
}

// The arrow lies beside the stroke, on the side that the letters leave free.
void StrokeGuide::PointAlong(const std::vector<Vec2>& road) {
  const Vec2 start = road.front();
  start_->SetLocalPosition({start, 0});
  const auto next = std::ranges::find_if(
      road, [&](Vec2 point) { return glm::distance(start, point) > kLookAhead; });
  const Vec2 ahead = next == road.end() ? road.back() : *next;
  const auto arrow = start_->Find("Arrow");
  arrow->SetActive(ahead != start);  // the dot of an i goes nowhere
  if (ahead == start) return;

  const Vec2 way = glm::normalize(ahead - start), left(-way.y, way.x);
  const Vec2 place = arrow->LocalPosition();
  const Vec2 along = start + way * place.x, aside = left * place.y;
  const bool isLeft = RoomAt(along + aside) >= RoomAt(along - aside);
  start_->SetLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))});
  start_->SetLocalScale({1, isLeft ? 1 : -1, 1});
}

float StrokeGuide::RoomAt(Vec2 place) const {
  float room = std::numeric_limits<float>::max();
  for (const LetterDraw* stroke : stroke_->object->Parent()->FindAllBelow<LetterDraw>())
    for (const Vec2 point : stroke->Road()) room = std::min(room, glm::distance(point, place));
  return room;
}

// The child's own line takes the place of the pale one.
void StrokeGuide::OnUpdate() {
  const bool waits = stroke_ && stroke_->IsWaiting();
  if (start_) start_->SetActive(waits);
  if (drawing_.Running() && (!waits || Service<Input>().WentDown())) {
    drawing_.Stop();
    SendHome();
  }
  if (waits && !drawing_.Running())
    drawing_ = StartRoutine(Draw(stroke_->Road(), std::exchange(patience_, kEvery)));
}

Routine StrokeGuide::Draw(std::vector<Vec2> road, float patience) {
  for (double next = Now().time + patience;; next += kEvery) {
    co_await Seconds(std::max(0.0, next - Now().time));
    Tween::Scale(Friend, kDrawingScale, kWaySeconds);
    co_await Tween::Move(Friend, object->ToWorld({road.front(), 0}), kWaySeconds);
    for (size_t i = 0; i + 1 < road.size(); ++i) {
      trail_->add(road[i]);
      const Vec3 to = object->ToWorld({road[i + 1], 0});
      co_await Tween::Move(Friend, to, glm::distance(road[i], road[i + 1]) / kDrawingSpeed)
          .With(Ease::Linear);
    }
    trail_->add(road.back());
    co_await Seconds(kWaySeconds);
    SendHome();
  }
}

void StrokeGuide::SendHome() {
  trail_->ClearImage();
  Tween::MoveAnchored(Friend, home_, kWaySeconds);
  Tween::Scale(Friend, 1, kWaySeconds);
}

}  // namespace nimbra
