/*
 * Fetches an idle clip, an action clip and an item from bundles, one after another, and plays them
 * on the model of its own object. The idle starts as soon as its clip is in, while the others are
 * still on their way, so `PlayAn` does what it can with what has arrived. `lastObj` is the latest
 * item on show.
 */
#include "nimbra/lesson/mascot/ABAnimationPlayer.h"

#include "engine/model/ModelAnimation.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/delivery/DownloadManager.h"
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
  const Clip idling = co_await FetchClip(idle);
  if (!idling) co_return;
  idle_ = idling;
  PlayIdle();

  const Clip acting = co_await FetchClip(ani);
  if (!acting) co_return;
  action_ = acting;

  anItemRes = (co_await Fetch(anItem)).content;
}

RoutineOf<ABAnimationPlayer::Asset> ABAnimationPlayer::Fetch(std::string path) {
  if (path.empty()) co_return {};
  const UrlParser url = AssetBundleManager::S().GetPathURL(path);
  DownloadManager::S().Request(url);
  // The end of progress says that the request is over, not that it worked; hence the null check on
  // the loader.
  co_await Until([url] { return !DownloadManager::S().ProgressOf(url); });

  const std::shared_ptr<AssetLoader> loader = AssetBundleManager::S().GetLoader(url);
  if (!loader) co_return {};
  const auto request = loader->LoadAssetAsync();
  co_await request;
  co_return {loader, request.Asset()};
}

RoutineOf<ABAnimationPlayer::Clip> ABAnimationPlayer::FetchClip(std::string path) {
  const Asset carrier = co_await Fetch(std::move(path));
  const Clip clip = ClipOf(carrier.content);
  AssetBundleManager::S().Unload({carrier.loader});
  co_return clip;
}

void ABAnimationPlayer::PlayIdle() {
  object->GetOrAdd<ModelAnimation>()->CrossFade(idle_, 0, true);
}

void ABAnimationPlayer::PlayAn() {
  if (!action_) return;
  object->GetOrAdd<ModelAnimation>()->CrossFade(action_, 0);
  backToIdle_.Stop();
  // A 2 s action gives way to the idle after 1.8 s. An older timer left running would cut this
  // action short.
  backToIdle_ = Delay(action_->length - 0.2f, [this] { PlayIdle(); });

  if (lastObj) lastObj->Destroy();
  if (!anItemRes) return;
  lastObj = anItemRes->Clone(object);
  lastObj->SetActive(true);
  SetLayer(lastObj, object->layer);
  ResetTRS(lastObj);
  const Clip clip = ClipOf(lastObj);
  // Holds this item and not `lastObj`, which may be a newer one by then.
  Delay((clip ? clip : action_)->length, [item = lastObj] {
    if (item) item->Destroy();
  });
}

}  // namespace nimbra
