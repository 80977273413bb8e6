#pragma once

#include <string>

#include "nimbra/lesson/LessonManager.h"
#include "nimbra/lesson/LessonModule.h"

namespace nimbra {

// A module that does nothing by itself, and shows all that it has.
class Puppet : public LessonModule {
 public:
  using LessonModule::AvailableBookPages, LessonModule::BreakOffRound, LessonModule::Round;
  using LessonModule::AvailablePages, LessonModule::CalculateTextFontSize;
  using LessonModule::CanZibboSpeak;
  using LessonModule::GetCurrentStateWordsIndex, LessonModule::LoadAvailablePagesRange;
  using LessonModule::LoadAvailablePagesRangeUnSort;
  using LessonModule::StopIfAway, LessonModule::WaitWhileAway;

 private:
  void SayStartSentence() override {}
  Routine Story() override {
    co_await Until([] { return false; });
  }
};

// Speaks its two sentences, and gives three stars between them.
class Giver : public LessonModule {
  Routine Story() override {
    LessonManager::S().FlyStar(3);
    co_return;
  }
};

}  // namespace nimbra
