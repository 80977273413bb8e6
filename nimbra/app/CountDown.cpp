/*
 * Compares the local clock with CourseBeginTime on each update and opens the panel once within the
 * last 60 seconds. From then on it hands the panel the seconds left, with 0 as the lowest.
 * CourseStart sets the begin, and Reset clears it together with the panel, so each course counts
 * afresh.
 */
#include "nimbra/app/CountDown.h"

#include <algorithm>
#include <cmath>

#include "nimbra/app/CountDownPanel.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/UIManager.h"

namespace nimbra {
namespace {

constexpr double kCountedSeconds = 60;
constexpr double kRefreshSeconds = 0.5;

}  // namespace

void CountDown::Reset() {
  ApplicationManager::S().CourseBeginTime.reset();
  if (panel_) panel_->Close();
  opened_ = false;
  shownAt_.reset();
}

void CountDown::OnUpdate() {
  const std::optional<DateTime> begin = ApplicationManager::S().CourseBeginTime;
  if (!begin) return;
  const DateTime now = DateTimeUtil::LocalNow();
  // The distance is taken without its sign, so a clock that is set back by a minute still
  // refreshes the number.
  if (shownAt_ && std::abs(DateTimeUtil::SecondsBetween(*shownAt_, now)) < kRefreshSeconds) return;
  const double left = DateTimeUtil::SecondsBetween(now, *begin);
  if (left > kCountedSeconds) return;

  // A begin that has already passed opens no panel. `opened_` stays true after the panel has
  // closed, so it is not opened twice.
  if (!opened_ && left > 0) {
    opened_ = true;
    panel_ = UIManager::S().OpenUIPanel<CountDownPanel>(RenderType::Notify);
  }
  if (!panel_) return;
  shownAt_ = now;
  // A long frame may step over the begin. Halves go to the even number.
  panel_->ShowNum(static_cast<int>(std::nearbyint(std::max(left, 0.0))));
}

}  // namespace nimbra
