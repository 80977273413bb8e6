#pragma once

#include <string>

#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace nimbra {

// A module that does nothing by itself, shows all that it has, and notes what it is told.
class Puppet : public LessonModule {
 public:
  using LessonModule::AvailableBookPages, LessonModule::BreakOffRound, LessonModule::Round;
  using LessonModule::AvailablePages, LessonModule::CalculateTextFontSize;
  using LessonModule::CanZibboSpeak, LessonModule::SkipAnimojiFinish;
  using LessonModule::GetCurrentStateWordsIndex, LessonModule::LoadAvailablePagesRange;
  using LessonModule::LoadAvailablePagesRangeUnSort;
  using LessonModule::StopIfAway, LessonModule::WaitWhileAway;

  int turnEnds = 0;
  int sentenceEnds = 0;

 private:
  void UpdateStep() override {}
  void AnimojiFinish() override { ++turnEnds; }
  void OtherSentenFinish() override { ++sentenceEnds; }
};

// Speaks its two sentences, and gives three stars between them.
class Giver : public LessonModule {
  Routine Story() override {
    LessonStars::S().FlyStar(3);
    co_return;
  }
};

}  // namespace nimbra
