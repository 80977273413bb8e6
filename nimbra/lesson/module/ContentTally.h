#pragma once

#include <string>
#include <vector>

#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/room/LessonRoom.h"

namespace nimbra {

// A module that could not be played, for whoever writes the course: "FlipCardGame_LV" "needs 4
// words, has 3".
struct PassedOver {
  std::string module;
  std::string why;
};

// What the child has had of the modules between the opening and the closing one. A lesson that
// names some and could play none must not count as done.
struct ContentTally : Component {
  static ContentTally& OfLesson() { return *LessonRoom::S().object->GetOrAdd<ContentTally>(); }

  bool played = false;
  const char* lost = nullptr;  // the exit code of what could not be played

  bool HasFailed() const { return lost && !played; }

  // Says so in the log.
  void PassOver(const std::string& module, const std::string& why);
  void PassOver(const LessonModule& module, const std::string& why);  // once; it ends as always
  bool HasPassedOver(const LessonModule& module) const { return unplayable_ == &module; }
  // Those of the latest lesson; they can be read when it is over, too.
  static const std::vector<PassedOver>& AllPassedOver();

 private:
  void OnCreate() override;

  Ref<const LessonModule> unplayable_;
};

}  // namespace nimbra
