#include "nimbra/modules/vocabulary/tracing/StrokeGuide.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "nimbra/modules/vocabulary/tracing/DrawImageGraphic.h"
#include "nimbra/modules/vocabulary/tracing/LetterDraw.h"

namespace nimbra {
namespace {

constexpr int kCapVertices = 10;
constexpr float kPaleness = 0.6f;
constexpr float kPatience = 0.8f;    // a child who begins at once needs no friend
constexpr float kWaySeconds = 0.4f;  // between its home and the letter
constexpr float kDrawingSpeed = 500;
constexpr float kDrawingScale = 0.7f;  // of the friend, whose head else leaves the screen

}  // namespace

void StrokeGuide::Describe(Fields& fields) { fields("Start", Start)("Friend", Friend); }

void StrokeGuide::Lead(LetterDraw* stroke) {
  stroke_ = stroke;
  const std::vector<Vec2> road = stroke->Road();
  const Vec2 way = road.back() == road.front() ? Vec2(1, 0) : road.at(1) - road.front();
  Start->SetLocalPosition({road.front(), 0});
  Start->SetLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))});
}

void StrokeGuide::DrawOnce(float lineWidth, Color color) {
  if (!trail_) {
    trail_ = SceneObject::Make("Trail", object)->Add<DrawImageGraphic>();
    trail_->object->MoveToFirst();
  }
  trail_->InitDate(lineWidth, kCapVertices, Lerp(color, kWhite, kPaleness));
  if (!home_) home_ = Friend->AnchoredPosition();
  drawing_ = StartRoutine(Draw(stroke_->Road()));
}

// The child's own line takes the place of the pale one.
void StrokeGuide::OnUpdate() {
  const bool waits = stroke_ && stroke_->IsWaiting();
  Start->SetActive(waits);
  if (waits || !drawing_.Running()) return;
  drawing_.Stop();
  SendHome();
}

Routine StrokeGuide::Draw(std::vector<Vec2> road) {
  co_await Seconds(kPatience);
  Tween::Scale(Friend, kDrawingScale, kWaySeconds);
  co_await Tween::Move(Friend, object->ToWorld({road.front(), 0}), kWaySeconds);
  for (size_t i = 0; i + 1 < road.size(); ++i) {
    trail_->add(road[i]);
    const Vec3 next = object->ToWorld({road[i + 1], 0});
    co_await Tween::Move(Friend, next, glm::distance(road[i], road[i + 1]) / kDrawingSpeed)
        .With(Ease::Linear);
  }
  trail_->add(road.back());
  co_await Seconds(kWaySeconds);
  SendHome();
}

void StrokeGuide::SendHome() {
  trail_->ClearImage();
  Tween::MoveAnchored(Friend, *home_, kWaySeconds);
  Tween::Scale(Friend, 1, kWaySeconds);
}

}  // namespace nimbra
