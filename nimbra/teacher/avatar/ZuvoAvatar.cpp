/*
 * Plays one requested clip at a time and returns to idles as it nears its end. Play only notes a
 * name in nextPlay_; OnUpdate then starts PlayWaiting, which loads the clip, cross-fades to it,
 * sets the time of the next idle and shows the matching prop. While nextPlay_ is set further
 * requests are refused, so the first one in wins. The lesson's end takes the same path: PlayIdle
 * raises the event and from then on prefers the lesson-end clip.
 */
#include "nimbra/teacher/avatar/ZuvoAvatar.h"

#include "engine/model/ModelAnimation.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"

namespace nimbra {
namespace {

constexpr float kFadeSeconds = 0.3f;
constexpr float kIdleLead = 0.1f;  // the next idle starts this much before a clip's end

}  // namespace

Routine ZuvoAvatar::ClipDataAsset::Load() {
  if (Clip) co_return;
  loader = AssetBundleManager::S().GetLoader(Url);
  if (!loader) co_return;
  const auto request = loader->LoadAssetAsync<SceneObject>();
  co_await request;
  // When the asset yields no clip, Clip stays null, which PlayWaiting takes as missing.
  if (const auto clip = ClipOf(request.Asset())) Clip = clip;
}

void ZuvoAvatar::ClipDataAsset::Clear() {
  // The loader goes together with the clip, so a later play has to load both again.
  AssetBundleManager::S().UnloadForce({std::exchange(loader, nullptr)});
  Clip = nullptr;
}

void ZuvoAvatar::InitAvatarWithSkin(const SceneObject& skin, Names idle, Names idleRare,
                                    int idleRatio, const std::vector<ClipData>& clips,
                                    Refs<SceneObject> items) {
  // PlayIdle below looks its names up here, so the map must be filled first. Of two clips with one
  // name the first is kept.
  for (const ClipData& clip : clips) clips_.emplace(clip.Name(), ClipDataAsset{clip.id, clip.url});
  Skeleton = skin.Clone(object);
  Skeleton->name = skin.name;
  ResetTRS(Skeleton);
  Animation = Skeleton->GetOrAdd<ModelAnimation>();
  Items = std::move(items);
  idleGroup_ = IdleGroup(std::move(idle), std::move(idleRare), idleRatio);
  PlayIdle();
}

void ZuvoAvatar::SetReviewIdles(Names idles, Names idleRare, int ratio) {
  reviewIdleGroup_ = IdleGroup(std::move(idles), std::move(idleRare), ratio);
}

bool ZuvoAvatar::Play(const std::string& name, bool loop) {
  if (nextPlay_) return false;
  if (const auto clip = clips_.find(name); clip != clips_.end()) {
    UserDataManager::S().SendAnimationName(clip->second.Uuid, name);
    clip->second.IsLoop = loop;
    nextPlay_ = name;
  } else if (Skeleton) {
    PrintError("No found:{0}", name);
  }
  return true;
}

bool ZuvoAvatar::CanPlay(const std::string& name) const {
  const auto clip = clips_.find(name);
  return clip != clips_.end() && !clip->second.isMissing;
}

void ZuvoAvatar::PlayIdle() {
  if (nextPlay_) return;
  timeToIdle_.reset();
  if (lessonEnd_ == LessonEnd::Marked) {
    // The state changes before the event is raised, so a handler that calls PlayIdle can't raise
    // it again, and a clip the handler asks for comes before the lesson-end clip.
    lessonEnd_ = LessonEnd::Told;
    OnLessonAnimationEnd();
  }
  if (lessonEnd_ == LessonEnd::Told && CanPlay(lessonEndAnimation_)) {
    Play(lessonEndAnimation_, true);
    return;
  }
  if (idleGroup_.Idles.empty()) return;

  // An idle that is known to be missing gives way to the first that is not.
  if (const std::string drawn = GetNextIdle(); CanPlay(drawn)) Play(drawn);
  // Once one request is accepted the later ones are refused, so the loop needs no break.
  for (const std::string& idle : idleGroup_.Idles)
    if (CanPlay(idle)) Play(idle);
}

std::string ZuvoAvatar::GetNextIdle() {
  const bool reviews = IsReviewModule && !reviewIdleGroup_.IdlesRare.empty();
  return lastIdle_ = reviews ? reviewIdleGroup_.GetNextIdle({}) : idleGroup_.GetNextIdle(lastIdle_);
}

void ZuvoAvatar::SetToIdle(float time) {
  // A clip of 2 seconds started at 10 gives 11.9. A looping clip passes 0, which leaves no time
  // set.
  timeToIdle_ = time > 0 ? std::optional(Now().time + time - kIdleLead) : std::nullopt;
}

void ZuvoAvatar::PlayLessonEndAnimation() {
  if (lessonEnd_ == LessonEnd::NotYet) lessonEnd_ = LessonEnd::Marked;
}

void ZuvoAvatar::RevertEnd() {
  lessonEnd_ = LessonEnd::NotYet;
  PlayIdle();
}

void ZuvoAvatar::OnUpdate() {
  // Where no clip is going to end, the lesson's end does not wait for one.
  if (timeToIdle_ ? *timeToIdle_ < Now().time : lessonEnd_ == LessonEnd::Marked) PlayIdle();
  if (nextPlay_ && !player_.Running()) player_ = StartRoutine(PlayWaiting());
}

Routine ZuvoAvatar::PlayWaiting() {
  // nextPlay_ stays set during the load to keep other requests out. The name is copied because the
  // reset below destroys the original.
  const std::string name = *nextPlay_;
  ClipDataAsset& asset = clips_.at(name);
  co_await asset.Load();
  nextPlay_.reset();
  asset.isMissing = !asset.Clip;
  if (asset.isMissing) {
    // A later frame finds this time past and plays an idle; CanPlay now rules this clip out.
    timeToIdle_ = Now().time;
    co_return;
  }
  Remember(name);
  SetToIdle(asset.IsLoop ? 0 : asset.Clip->length);
  Animation->CrossFade(asset.Clip, kFadeSeconds, asset.IsLoop);
  PlayItem(name);
}

void ZuvoAvatar::Remember(const std::string& name) {
  playQueue_.push_back(name);
  if (playQueue_.size() <= MAX_COUNT) return;
  const std::string oldest = playQueue_.front();
  playQueue_.pop_front();
  // After the plays a b c a d e the first a leaves the queue, but its clip stays loaded because
  // the second a is still there.
  if (std::ranges::count(playQueue_, oldest) == 0) clips_.at(oldest).Clear();
}

void ZuvoAvatar::PlayItem(const std::string& name) {
  if (shownItem_) shownItem_->Destroy();
  for (const auto& prop : Items) {
    if (!prop || prop->name != name) continue;
    shownItem_ = prop->Clone(object);
    SetLayerRecursively(shownItem_, object->layer);
    ResetTRS(shownItem_);

    // One without a motion of its own stays until her next clip.
    ModelAnimation* motion = shownItem_->Get<ModelAnimation>();
    if (!motion || !motion->clip) continue;
    motion->CrossFade(motion->clip, 0).Then(shownItem_, [motion] { motion->object->Destroy(); });
  }
}

}  // namespace nimbra
