#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Math.h"

class b2Body;

namespace engine {

// Lets its object fall, drift and bounce, in world units, while it is shown. Its shape is taken
// from the object's rectangle and grows with the object's scale; it does not turn. Code may move
// the object at any time.
class Body2D : public Component {
 public:
  enum class Shape {
    Circle,  // the largest within the rectangle
    Box,
    Walls,  // around the rectangle: keeps other bodies in, and takes them along when it moves
  };

  void Describe(Fields& fields) override;

  // These two are read when the body is shown.
  Shape shape = Shape::Circle;
  bool fixed = false;  // nothing moves it; walls always are

  float mass = 1;
  float bounciness = 0;  // of two that meet, the greater counts
  float friction = 0.4f;
  float drag = 0;
  float gravityScale = 1;
  Event<Body2D&> onContact;  // begins to touch the other

  Vec2 Velocity() const;
  void SetVelocity(Vec2 velocity);

 private:
  friend class Physics2D;

  void OnEnable() override;
  void OnDisable() override;
  Rect WorldRect() const;
  void MakeBody();
  void TakeAlong();
  void FollowObject();
  void MoveObject(float ahead);

  b2Body* body_ = nullptr;  // from its first step until it is hidden
  Vec2 velocity_{0};        // while there is no body
  Vec2 placedAt_{0};
  Rect room_;  // within walls, when they last looked
};

}  // namespace engine
