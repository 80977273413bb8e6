#pragma once

#include <memory>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

class b2World;

namespace engine {

class Body2D;

// The world of the 2D bodies, a service of the stage. It moves them in steps of its own.
class Physics2D : public Object {
 public:
  Physics2D();
  ~Physics2D() override;

  float fixedStep = 0.02f;  // scaled seconds
  Vec2 gravity{0, -9.81f};

 private:
  friend class Body2D;
  class Contacts;

  void Advance();

  std::unique_ptr<Contacts> contacts_;
  std::unique_ptr<b2World> world_;
  Refs<Body2D> bodies_;
  double owed_ = 0;  // time that has not been stepped yet
};

}  // namespace engine
