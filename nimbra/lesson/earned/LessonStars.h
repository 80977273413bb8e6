#pragma once

#include "nimbra/framework/XSingleton.h"
#include "nimbra/learner/LESSON_TYPE.h"

namespace nimbra {

// What the child has earned in the running lesson, with whose scene it goes.
class LessonStars : public XSingleton<LessonStars> {
 public:
  LessonStars() { NotDestroy = false; }

  int CurrentStar = 0;
  int AllNum = 1;         // one more than the number of awards
  int GotStar = 0;        // of the running module
  int GotStarNumber = 0;  // of the modules that are over

  // Awards `num` stars, in place of the `previous` ones of an earlier try at the same thing.
  void FlyStar(int num, int previous = 0);
  void Count(int num);   // without a report, and nothing flies
  Event<int> OnFlyStar;  // the lesson shows them
  int StartProGress() const;

  // By the word's or the page's index.
  void SetUserReadingScore(LESSON_TYPE lessonType, int index, float score);
  // Nobody loses stars by trying once more what was done already.
  void SetUserReadingStar(LESSON_TYPE lessonType, int index, int star, bool onceMore = false);
  void SetUserBestTurn(LESSON_TYPE lessonType, int index, int turn);
  void RecordStartNum(int /*ThisNum*/, bool /*First*/) {}
};

}  // namespace nimbra
