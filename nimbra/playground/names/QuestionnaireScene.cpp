#include "nimbra/playground/names/QuestionnaireScene.h"

#include "engine/screen/Scenes.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/course/ExitCodes.h"
#include "nimbra/delivery/CourseDownload.h"

namespace nimbra {

// There is nothing to fetch, but the course's start has opened the loading screen.
Routine QuestionnaireScene::Download() {
  CourseDownload download;
  co_await download.Hide();
  StartRoutine(EndAfter(Service<Scenes>().CurrentName()));
}

Routine QuestionnaireScene::EndAfter(std::string scene) {
  co_await Until([&] { return Service<Scenes>().CurrentName() != scene; });
  ApplicationManager::ExitNimbra(ExitCode::Done);
}

}  // namespace nimbra
