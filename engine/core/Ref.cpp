/*
 * Gives each object a small counted record that outlives it while references hold on, so that they
 * can see its death.
 */
#include "engine/core/Ref.h"

#include <stdexcept>

#include "engine/core/TypeName.h"

namespace engine {

Object::Object() : life_(new Life) {}

Object::~Object() {
  EndLife();
  Release(life_);
}

void Object::Release(Life* life) {
  if (--life->holders == 0) delete life;
}

void RefBase::ThrowEmpty(const std::type_info& pointer) {
  throw std::runtime_error("the reference " + TypeName(pointer) + " is empty");
}

}  // namespace engine
