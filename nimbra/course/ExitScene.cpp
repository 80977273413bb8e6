#include "nimbra/course/ExitScene.h"

#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"

namespace nimbra {

void ExitScene::PreLoad() { ApplicationManager::S().ClearCourseAway(); }

// Taps stay blocked: nothing is left to touch.
void ExitScene::Loaded() {
  Platform().ExitCourse();
  StartRoutine(HandOver());
}

Routine ExitScene::HandOver() {
  co_await RealSeconds(0.1);  // a course may be left while it is paused
  co_await EndOfFrame();
  Print("Exit Nimbra To Native:{0}", ErrorCode);
  Platform().NimbraToNative(ErrorCode.empty() ? ExitCode::Done : ErrorCode);
}

}  // namespace nimbra
