/*
 * Loads the mascot's house: takes his skins from the configuration, downloads their bundles and
 * icons under the loading screen, and makes a costume card and a model for each skin that loads.
 * Both are made in the same pass, so that a card's index is also the index of its body in the
 * house. Then the house is set up with the models, put into the living room, and shown once the
 * loading screen has gone.
 */
#include "nimbra/playground/home/MascotHomeScene.h"

#include "engine/draw/Camera.h"
#include "engine/draw/RawImage.h"
#include "engine/model/ModelAnimation.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Button.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/delivery/CourseDownload.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/playground/home/HomeZibbo.h"
#include "nimbra/playground/home/ZibboHomeManager.h"
#include "nimbra/schema/assetbundle.pb.h"

namespace nimbra {
namespace {

void OfferCostume(ZibboHomeManager& house, const std::string& icon) {
  // The next free place in CostumeCheck numbers the card, and the last line here takes that place.
  // So the third card is Costume2 and selects costume 2.
  const int index = static_cast<int>(house.CostumeCheck.size());
  const auto card = Instantiate("Home/Costume", &*house.CostumeScrollView->Find("Content"));
  card->name = "Costume" + std::to_string(index);
  if (!icon.empty())
    card->FindBelow<RawImage>()->texture = DownloadManager::S().GetDownloadedImage(icon);
  card->Get<Button>()->onClick.Add(&house, [&house, index] { house.SelectCostume(index); });
  house.CostumeCheck.emplace_back(card->Find("Check"));
}

}  // namespace

Routine MascotHomeScene::Download() {
  const auto configs = ApplicationManager::S().SkinConfigs;
  const auto* list =
      configs ? DataTransTool::GetSkinByTeacher(*configs, AITeacher::Zibbo) : nullptr;
  const auto& skins = (list ? *list : Assetbundle::SkinList::default_instance()).skins();
  CourseDownload download;
  co_await download.Show(LoadUIType::Pay);
  for (const auto& skin : skins)
    download.Add({AssetBundleManager::S().GetPathURL(skin.path()), UrlParser(skin.icon())});
  co_await download.Fetch(CourseDownload::Measure::Progress, CourseDownload::OnFailure::GoOn);

  // A costume that can't be had is left out. Without any, he lives here in his own fur.
  ZibboHomeManager& house = ZibboHomeManager::S();
  Refs<SceneObject> models;
  for (const auto& skin : skins) {
    const auto loader = AssetBundleManager::S().GetLoaderByPath(skin.path());
    const Ref<SceneObject> model = loader ? loader->LoadAssetAsync().Asset() : nullptr;
    // Skipped before its card is made: a card without a model would shift the indices of those
    // after it.
    if (!model) continue;
    models.push_back(model);
    OfferCostume(house, skin.icon());
  }
  ModelAnimation& animator = *house.ClassZibbo->object->FindBelow<ModelAnimation>();
  if (models.empty()) models.emplace_back(animator.object);
  // Init comes before the room: entering one needs the current mascot and the camera position that
  // Init stores.
  house.Init(models, animator);
  house.EnterLivingRoom();
  co_await download.Hide();
  co_await NextFrame();
  house.MainCamera->SetEnabled(true);  // only now: memory can't hold both house and loading screen
}

}  // namespace nimbra
