#include "nimbra/playground/Places.h"

#include "nimbra/course/ApplicationManager.h"
#include "nimbra/playground/lobby/LobbyScene.h"

namespace nimbra {

void OpenPlayground(bool fromWardrobe) {
  ApplicationManager& app = ApplicationManager::S();
  LobbyScene* scene = app.LoadScene<LobbyScene>();
  scene->Url = app.Url.Url;
  scene->FromZibboSystem = fromWardrobe;
}

}  // namespace nimbra
