#include "nimbra/lesson/mascot/ABAnimationPlayer.h"

#include "engine/model/ModelAnimation.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/delivery/FileDownLoader.h"
#include "nimbra/framework/Extends.h"

namespace nimbra {

RoutineHandle ABAnimationPlayer::LoadAnimation(std::string idle, std::string anis,
                                               std::string anItem) {
  return StartRoutine(Load(std::move(idle), std::move(anis), std::move(anItem)));
}

// Hiding it has ended the waits for the end of its action.
void ABAnimationPlayer::OnEnable() {
  if (lastObj) lastObj->Destroy();
  if (idle_) PlayIdle();
}

Routine ABAnimationPlayer::Load(std::string idle, std::string ani, std::string anItem) {
  Clip clip;
  co_await FetchClip(idle, clip);
  if (!clip) co_return;
  idle_ = std::exchange(clip, nullptr);
  PlayIdle();

  co_await FetchClip(ani, clip);
  if (!clip) co_return;
  action_ = clip;

  std::shared_ptr<AssetLoader> loader;
  co_await Fetch(anItem, loader, anItemRes);
}

Routine ABAnimationPlayer::Fetch(std::string path, std::shared_ptr<AssetLoader>& loader,
                                 Ref<SceneObject>& asset) {
  if (path.empty()) co_return;
  const UrlParser url = AssetBundleManager::S().GetPathURL(path);
  const Ref<FileDownLoader> worker = DownloadManager::S().TryDownloadOneFile(url);
  co_await Until([worker] { return !worker; });

  loader = AssetBundleManager::S().GetLoader(url);
  if (!loader) co_return;
  const auto request = loader->LoadAssetAsync();
  co_await request;
  asset = request.Asset();
}

Routine ABAnimationPlayer::FetchClip(std::string path, Clip& clip) {
  std::shared_ptr<AssetLoader> loader;
  Ref<SceneObject> carrier;
  co_await Fetch(std::move(path), loader, carrier);
  clip = ClipOf(carrier);
  AssetBundleManager::S().Unload({loader});
}

void ABAnimationPlayer::PlayIdle() {
  object->GetOrAdd<ModelAnimation>()->CrossFade(idle_, 0, true);
}

void ABAnimationPlayer::PlayAn() {
  if (!action_) return;
  object->GetOrAdd<ModelAnimation>()->CrossFade(action_, 0);
  backToIdle_.Stop();
  backToIdle_ = Delay(action_->length - 0.2f, [this] { PlayIdle(); });

  if (lastObj) lastObj->Destroy();
  if (!anItemRes) return;
  lastObj = anItemRes->Clone(object);
  lastObj->SetActive(true);
  SetLayer(lastObj, object->layer);
  ResetTRS(lastObj);
  const Clip clip = ClipOf(lastObj);
  Delay((clip ? clip : action_)->length, [item = lastObj] {
    if (item) item->Destroy();
  });
}

}  // namespace nimbra
