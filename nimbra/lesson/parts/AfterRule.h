#pragma once

#include <string>

#include "nimbra/lesson/module/LessonModule.h"

namespace nimbra {

// For a child who has come back: the teacher says the module's rule, and then it goes on so.
inline Routine AfterRule(Ref<LessonModule> module, Routine then,
                         std::string rule = "session_rule") {
  co_await module->CoroutineSentence(std::move(rule));
  co_await then;
}

}  // namespace nimbra
