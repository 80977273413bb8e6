/*
 * Advances a Box2D world in steps of fixed length, however long a frame is. Each frame passes the
 * objects' state to the bodies, takes the steps that are due, moves the objects and only then
 * tells the contacts.
 */
#include "engine/motion/Physics2D.h"

#include <box2d/box2d.h>

#include "engine/core/Stage.h"
#include "engine/motion/Body2D.h"

namespace engine {
namespace {

constexpr int kVelocityRounds = 8;
constexpr int kPositionRounds = 3;
constexpr float kShortestStep = 0.001f;

Body2D* OwnerOf(b2Fixture* fixture) {
  return reinterpret_cast<Body2D*>(fixture->GetBody()->GetUserData().pointer);
}

}  // namespace

// The world is locked during a step, so contacts are noted and told afterwards.
class Physics2D::Contacts : public b2ContactListener {
 public:
  void BeginContact(b2Contact* contact) override {
    begun_.emplace_back(OwnerOf(contact->GetFixtureA()), OwnerOf(contact->GetFixtureB()));
  }

  void Tell() {
    // Empties the list first, so a handler can't disturb the loop. Both refs are tested again
    // before the second call, as the first may have run anything.
    for (const auto& [first, second] : std::exchange(begun_, {})) {
      if (first && second) first->onContact(*second);
      if (first && second) second->onContact(*first);
    }
  }

 private:
  std::vector<std::pair<Ref<Body2D>, Ref<Body2D>>> begun_;
};

Physics2D::Physics2D()
    : contacts_(std::make_unique<Contacts>()), world_(std::make_unique<b2World>(b2Vec2(0, 0))) {
  // The world holds a bare pointer; the listener is declared before it and so outlives it.
  world_->SetContactListener(contacts_.get());
  world_->SetAllowSleeping(false);
  Stage::Current().At(Phase::Motion).Add(this, [this] { Advance(); });
}

Physics2D::~Physics2D() = default;

void Physics2D::Advance() {
  // Without bodies no time piles up for a later one to catch up on.
  owed_ = bodies_.empty() ? 0 : owed_ + Now().delta;
  if (bodies_.empty() || Now().delta == 0) return;

  world_->SetGravity({gravity.x, gravity.y});
  for (Body2D* body : bodies_) body->TakeAlong();
  for (Body2D* body : bodies_) body->FollowObject();
  const float step = std::max(fixedStep, kShortestStep);
  // With steps of 0.02, 0.05 owed gives two steps and leaves 0.01.
  for (; owed_ >= step; owed_ -= step) world_->Step(step, kVelocityRounds, kPositionRounds);
  for (Body2D* body : bodies_) body->MoveObject(std::min<float>(owed_, Now().delta));
  contacts_->Tell();
}

}  // namespace engine
