/*
 * Ties an object to a body in the shared Box2D world and carries its place both ways. OnEnable
 * only enlists it; the first FollowObject makes the body, and OnDisable destroys it but keeps its
 * velocity. FollowObject hands rectangle, material and mass to Box2D, MoveObject brings the
 * simulated place back. `placedAt_` remembers where the object was last put, which tells a move by
 * other code from the body's own.
 */
#include "engine/motion/Body2D.h"

#include <box2d/box2d.h>

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/motion/Physics2D.h"

namespace engine {
namespace {

constexpr float kWallThickness = 2;  // nothing gets through that in one step
constexpr float kSmallest = 0.01f;
constexpr float kLargest = 10'000;
constexpr Vec2 kWallSides[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};

// Box2D ends the process over a number that is none, and overflows make such numbers.
float Tamed(float value, float least = -kLargest) {
  // Nan becomes 0 before the limits apply, so with a least value of 0.01 it ends as 0.01; infinity
  // ends as 10,000.
  return std::clamp(std::isnan(value) ? 0 : value, least, kLargest);
}

b2Vec2 ToBox2d(Vec2 v) { return {Tamed(v.x), Tamed(v.y)}; }
Vec2 FromBox2d(b2Vec2 v) { return {v.x, v.y}; }

void SetBox(b2Shape* shape, Vec2 center, Vec2 half) {
  static_cast<b2PolygonShape*>(shape)->SetAsBox(half.x, half.y, ToBox2d(center), 0);
}

// Shapes are changed in place: new ones would begin all their contacts anew.
void FitShapes(b2Body& body, Vec2 center, Vec2 half) {
  b2Fixture* fixture = body.GetFixtureList();
  // The fixtures themselves tell the shape: a circle, a single box, or four boxes for walls.
  if (fixture->GetType() == b2Shape::e_circle) {
    auto* circle = static_cast<b2CircleShape*>(fixture->GetShape());
    circle->m_p = ToBox2d(center);
    circle->m_radius = std::min(half.x, half.y);
  } else if (!fixture->GetNext()) {
    SetBox(fixture->GetShape(), center, half);
  } else {
    for (Vec2 side : kWallSides) {
      // For a half size of 5 by 3, the left wall has its centre at -6 and a half size of 1 by 5.
      // Its inner face lies on the rectangle's edge at -5, and its ends reach 2 past the corners,
      // which leaves no gap there.
      SetBox(fixture->GetShape(), center + side * (half + kWallThickness / 2),
             glm::mix(half + kWallThickness, Vec2(kWallThickness / 2), glm::abs(side)));
      fixture = fixture->GetNext();
    }
  }
}

}  // namespace

void Body2D::Describe(Fields& fields) {
  fields.Choice("shape", shape, {"circle", "box", "walls"});
  fields("fixed", fixed)("mass", mass)("bounciness", bounciness)("friction", friction);
  fields("drag", drag)("gravityScale", gravityScale)("velocity", velocity_)("onContact", onContact);
}

Vec2 Body2D::Velocity() const { return body_ ? FromBox2d(body_->GetLinearVelocity()) : velocity_; }

void Body2D::SetVelocity(Vec2 velocity) {
  // One sum tests both: nan or infinity in either part makes it not finite.
  if (!std::isfinite(velocity.x + velocity.y)) return;
  velocity_ = velocity;
  if (body_) body_->SetLinearVelocity(ToBox2d(velocity));
}

void Body2D::OnEnable() { Service<Physics2D>().bodies_.emplace_back(this); }

void Body2D::OnDisable() {
  Physics2D& physics = Service<Physics2D>();
  std::erase_if(physics.bodies_, [this](const auto& body) { return !body || body == this; });
  // Read from the body while there still is one, so that it moves on at this speed when shown
  // again.
  velocity_ = Velocity();
  if (body_) physics.world_->DestroyBody(std::exchange(body_, nullptr));
}

void Body2D::MakeBody() {
  b2BodyDef definition;
  definition.type = fixed || shape == Shape::Walls ? b2_staticBody : b2_dynamicBody;
  definition.fixedRotation = true;
  definition.position = ToBox2d(placedAt_ = object->Position());
  definition.userData.pointer = reinterpret_cast<uintptr_t>(this);
  body_ = Service<Physics2D>().world_->CreateBody(&definition);
  body_->SetLinearVelocity(ToBox2d(velocity_));

  // Box2D copies the shape into the fixture, so locals will do. Their size is a placeholder until
  // FitShapes runs, right after this in FollowObject.
  const b2CircleShape circle;
  b2PolygonShape box;
  box.SetAsBox(kSmallest, kSmallest);
  b2FixtureDef fixture;
  fixture.shape = shape == Shape::Circle ? static_cast<const b2Shape*>(&circle) : &box;
  fixture.restitutionThreshold = 0.1f;  // slow things bounce too
  for (int i = 0; i < (shape == Shape::Walls ? 4 : 1); ++i) body_->CreateFixture(&fixture);
}

Rect Body2D::WorldRect() const {
  const Vec2 scale = object->WorldScale();
  const Rect rect = object->LocalRect();
  const Vec2 center = Vec2(object->Position()) + rect.Center() * scale;
  // A mirrored object has a negative scale; its half size must still be positive.
  const Vec2 half = glm::abs(rect.Size() * scale) / 2.0f;
  return {center - half, center + half};
}

// The screen may be turned, and turned back: what is left outside would never come in again.
void Body2D::TakeAlong() {
  if (shape != Shape::Walls) return;
  const Rect room = WorldRect(), before = std::exchange(room_, room);
  if (room == before) return;
  for (Body2D* body : Service<Physics2D>().bodies_) {
    // Only bodies last placed within the old room come along; those outside it stay where they
    // are.
    if (!body->body_ || body->shape == Shape::Walls || !before.Contains(body->placedAt_)) continue;
    const Rect rect = body->WorldRect();
    // The shortest way back in, and zero for what is inside already. In a room from 0 to 10, a
    // body from 12 to 14 is clamped between -12 and -4 and so moves by -4.
    const Vec2 way = glm::clamp(Vec2(0), room.min - rect.min, room.max - rect.max);
    // `placedAt_` is left as it was, so the body's FollowObject sees this as a move and takes it
    // over.
    body->object->SetPosition(body->object->Position() + Vec3(way, 0));
  }
}

void Body2D::FollowObject() {
  if (!body_) MakeBody();
  const Vec2 position = object->Position();
  const Rect rect = WorldRect();
  const Vec2 half = rect.Size() / 2.0f;
  FitShapes(*body_, rect.Center() - position, {Tamed(half.x, kSmallest), Tamed(half.y, kSmallest)});
  for (b2Fixture* fixture = body_->GetFixtureList(); fixture; fixture = fixture->GetNext()) {
    fixture->SetFriction(Tamed(friction, 0));
    fixture->SetRestitution(Tamed(bounciness, 0));
  }

  // MoveObject shows the object ahead of its body, so the two places differ in normal running. The
  // object's place goes to Box2D only if somebody else changed it; otherwise the body keeps its
  // own, or the lead would be added again and again.
  const bool moved = glm::distance(position, placedAt_) > 1e-4f;
  body_->SetTransform(moved ? ToBox2d(placedAt_ = position) : body_->GetPosition(),
                      Tamed(glm::radians(ToEuler(object->Rotation()).z)));
  const b2MassData massData{Tamed(mass, kSmallest), {0, 0}, 0};
  body_->SetMassData(&massData);
  body_->SetLinearDamping(Tamed(drag, 0));
  body_->SetGravityScale(Tamed(gravityScale));
}

// Steps and frames differ in length: shown where the last step left it, a body would stutter.
void Body2D::MoveObject(float ahead) {
  if (body_->GetType() == b2_staticBody) return;
  // With 0.01 seconds ahead and a speed of 3, the object is shown 0.03 beyond its body.
  const Vec2 position = FromBox2d(body_->GetPosition()) + Velocity() * ahead;
  object->SetPosition({position, object->Position().z});
  // Read back from the object, so that rounding in SetPosition does not pass for a move.
  placedAt_ = object->Position();
}

}  // namespace engine
