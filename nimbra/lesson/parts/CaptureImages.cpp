/*
 * Builds the folder and file names under which the photos of a reading attempt lie. CaptureName
 * settles the module and the attempt for both, so that a folder and the paths of the photos in it
 * agree.
 */
#include "nimbra/lesson/parts/CaptureImages.h"

#include "engine/io/Format.h"
#include "nimbra/framework/Const.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/room/LessonRoom.h"

namespace nimbra {
namespace {

// The module that took them, and the name of the attempt.
std::pair<std::string, std::string> CaptureName(const LessonModule& asker, int page,
                                                bool reviewAgain) {
  const std::string attempt = Format(reviewAgain ? "{0}_ReviewCorrection" : "{0}_review", page);
  if (asker.CURRENT_LESSON_TYPE() == LESSON_TYPE::Vocabulary)
    return {"ReadAfterMeModule", "Word_" + attempt};
  if (reviewAgain) return {"EchoReadingModule", "Page_" + attempt};
  // `page` counts from 1, but the saved turns from 0. Page 3 with a best turn of 2 gives
  // "Page_3_review_2".
  const int best =
      SaveLessonManager::S().UserBestTurn.GetData(asker.CURRENT_LESSON_TYPE(), page - 1);
  return {"EchoReadingModule", Format("Page_{0}_{1}", attempt, best)};
}

}  // namespace

std::string GetCaptureImageFolder(const LessonModule& module, int page, bool reviewAgain) {
  const auto [taker, attempt] = CaptureName(module, page, reviewAgain);
  return Format("{0}/{1}/", taker, attempt);
}

std::string GetCaptureImageUrl(const LessonModule& module, int page, int index, bool reviewAgain) {
  const auto [taker, attempt] = CaptureName(module, page, reviewAgain);
  return Format("{0}/{1}/{2}{0}_{1}_{3}.jpg", taker, attempt, LessonRoom::S().ReviewPrefix, index);
}

int GetCaptureImageIndex(int /*page*/, float time) {
  // The fraction is cut off: a time of 2.5 intervals gives photo 2, and a negative one gives photo
  // 0.
  return static_cast<int>(std::max(time, 0.0f) / Const::CAPTURE_INTERVAL_TIME);
}

}  // namespace nimbra
