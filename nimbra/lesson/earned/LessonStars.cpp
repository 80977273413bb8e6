/*
 * Keeps the running lesson's star counts and passes scores, stars and turns on to the learner's
 * stored progress. An award is reported, counted and then announced through OnFlyStar, so
 * listeners already see the new totals.
 */
#include "nimbra/lesson/earned/LessonStars.h"

#include <algorithm>

#include "nimbra/framework/Logger.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/learner/UserDataManager.h"

namespace nimbra {

void LessonStars::FlyStar(int num, int previous) {
  // Counted first: no trouble with showing them may lose them.
  UserDataManager::S().SendStarOfPage(num);
  // Three stars after an earlier one add two; a worse second try takes some away.
  Count(num - previous);
  ++AllNum;
  OnFlyStar(num);
}

void LessonStars::Count(int num) {
  CurrentStar += num;
  GotStar += num;
}

int LessonStars::StartProGress() const {
  // Rounded up: 5 stars with AllNum at 4 give 2.5, thus 3. AllNum starts at 1, so there is no
  // division by zero before the first award.
  return static_cast<int>(std::ceil(2.0 * CurrentStar / AllNum));
}

void LessonStars::SetUserReadingScore(LESSON_TYPE lessonType, int index, float score) {
  Print("----SetUserReadingScore index:{0}   score:{1}", index, score);
  SaveLessonManager::S().SetUserReadingScore(lessonType, index, score);
}

void LessonStars::SetUserReadingStar(LESSON_TYPE lessonType, int index, int star, bool onceMore) {
  SaveLessonManager& progress = SaveLessonManager::S();
  if (onceMore) star = std::max(star, progress.UserReadingStar.GetData(lessonType, index));
  progress.SetUserReadingStar(lessonType, index, star);
}

void LessonStars::SetUserBestTurn(LESSON_TYPE lessonType, int index, int turn) {
  SaveLessonManager::S().SetUserBestTurn(lessonType, index, turn);
}

}  // namespace nimbra
