/*
 * Hands out the classroom opened last for as long as the reference to its owner holds, and the
 * empty one otherwise.
 */
#include "nimbra/teacher/Classroom.h"

#include "engine/core/Stage.h"

namespace nimbra {
namespace {

struct Rooms {
  Classroom empty;
  Classroom* open = nullptr;
  Ref<const Object> owner;
};

}  // namespace

Classroom& Classroom::Current() {
  Rooms& rooms = Service<Rooms>();
  return rooms.owner ? *rooms.open : rooms.empty;
}

void Classroom::Open(const Object* owner) {
  Rooms& rooms = Service<Rooms>();
  // This pointer is bare and is followed while `owner` holds, so the classroom must not go before
  // its owner.
  rooms.open = this;
  rooms.owner = owner;
}

}  // namespace nimbra
