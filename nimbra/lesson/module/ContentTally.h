#pragma once

#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/room/LessonRoom.h"

namespace nimbra {

// What the child has had of the modules between the opening and the closing one. A lesson that
// names some and could play none must not count as done.
struct ContentTally : Component {
  static ContentTally& OfLesson() { return *LessonRoom::S().object->GetOrAdd<ContentTally>(); }

  Ref<const LessonModule> unplayable;  // a module says so of itself, and then ends as always
  bool played = false;
  const char* lost = nullptr;  // the exit code of what could not be played

  bool HasFailed() const { return lost && !played; }
};

}  // namespace nimbra
