/*
 * Loads the scene that belongs to each place, and tells the lobby and the wardrobe when the child
 * came from the other of the two.
 */
#include "nimbra/playground/Places.h"

#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/Curtain.h"
#include "nimbra/playground/home/MascotHomeScene.h"
#include "nimbra/playground/lobby/LobbyScene.h"
#include "nimbra/playground/names/QuestionnaireScene.h"
#include "nimbra/playground/wardrobe/ZibboHomeScene.h"

namespace nimbra {

void OpenPlayground(bool fromWardrobe) {
  // Has to come before LoadScene, while the old picture is still there to be held.
  if (fromWardrobe) Curtain::Current().HoldPicture();  // until the loading screen is there
  ApplicationManager& app = ApplicationManager::S();
  LobbyScene* scene = app.LoadScene<LobbyScene>();
  scene->Url = app.Url.Url;
  scene->FromZibboSystem = fromWardrobe;
}

void OpenWardrobe(bool fromPlayground) {
  if (fromPlayground) Curtain::Current().HoldPicture();
  ZibboHomeScene* scene = ApplicationManager::S().LoadScene<ZibboHomeScene>();
  // Opened from elsewhere, the scene keeps its own default for bType.
  if (fromPlayground) scene->bType = ZibboHomeScene::BackType::LobbyScene;
}

void OpenMascotHome() { ApplicationManager::S().LoadScene<MascotHomeScene>(); }
void OpenQuestionnaire() { ApplicationManager::S().LoadScene<QuestionnaireScene>(); }

}  // namespace nimbra
