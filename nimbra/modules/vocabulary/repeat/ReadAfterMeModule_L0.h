#pragma once

#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/modules/vocabulary/repeat/ReadAfterMeModule_L1.h"

namespace nimbra {

// For the youngest: only today's words, or the first one if none is today's.
class ReadAfterMeModule_L0 final : public ReadAfterMeModule_L1 {
 private:
  std::vector<int> WordsToPractise() const override {
    const LessonAssetsUrlManager& lesson = LessonContent();
    return lesson.GetWordsCount() > 0 ? lesson.GetTodayWordIndex() : std::vector<int>();
  }
};

}  // namespace nimbra
