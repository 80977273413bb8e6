/*
 * Shows the seconds that CountDown hands over, starts a tip at 10 or below and ends the course at
 * 0. The tip is a routine that runs beside the counting: it holds the course, plays the call if
 * the class is one-to-one, and then lets the course go on.
 */
#include "nimbra/app/CountDownPanel.h"

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/io/Format.h"
#include "engine/media/AudioSource.h"
#include "engine/media/Mixer.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/course/NeedDownloadScene.h"

namespace nimbra {
namespace {

constexpr int kTipFrom = 10;
constexpr double kTipSeconds = 5;

// Before the course's own JSON has come, its business line is still that of the last one.
bool IsKnown() { return !ApplicationManager::S().Url.Url.empty(); }

bool IsOneToOne() { return ApplicationManager::S().BusinessType == BUSSINESSTYPE::TUVANE; }

const char* Announcement() {
  if (!IsKnown()) return "";
  return IsOneToOne() ? "即将自动进入1对1老师课堂:" : "即将自动进入语言素养课:";
}

}  // namespace

void CountDownPanel::Describe(Fields& fields) {
  fields("text", text)("dialogText", dialogText)("call", call);
}

void CountDownPanel::ShowNum(int seconds) {
  dialogText->SetText(Announcement());
  if (seconds >= 0) text->SetText(Format("{0:00}", seconds));
  if (seconds > kTipFrom) return;
  // The exchange returns the old flag, so the tip starts once, even if the first number shown is
  // 4, and the later refreshes do not start it again.
  if (!std::exchange(isPlaySound_, true)) StartRoutine(GiveTip());
  if (seconds > 0) return;

  Close();
  OnCloseEvent();
  ApplicationManager::ExitNimbra(ExitCode::LiveClassBegins);
}

Routine CountDownPanel::GiveTip() {
  // The cast gives null if the present scene is no CourseScene. Then nothing is held, but the tip
  // still runs.
  const Ref course = dynamic_cast<CourseScene*>(ApplicationManager::S().CurrenScence.Get());
  if (course) Guarded([&] { course->HoldForNotice(true); });
  co_await NextFrame();
  if (IsKnown() && IsOneToOne()) {
    LogInfo("倒计时10秒提示音，1v1");
    // Most courses go on meanwhile, and would talk over it.
    Service<Mixer>().solo = call;
    call->Play();
    co_await RealSeconds(kTipSeconds);
  } else {
    // Without a call to play there is no wait, so the course is held for the one frame only.
    LogInfo("倒计时10秒提示音，卡罗课(目前无音频）");
  }
  if (course) course->HoldForNotice(false);
}

}  // namespace nimbra
