/*
 * Plays one face clip at a time, a spoken turn or the idle clip, by easing mesh weights and the
 * head towards the clip's current frame. Init binds face shapes to mesh shapes and begins to idle;
 * PlayBlendByUrl loads a clip, puts it in place of the current one and starts its voice. Each
 * update starts a voice that is still due, catches up with the voice, samples the clip and then
 * advances position_. When a clip has run out, Finish completes the turn and returns to idling
 * unless a new clip was started meanwhile.
 */
#include "nimbra/teacher/face/BlendshapeDriver.h"

#include "engine/core/Assets.h"
#include "engine/model/MeshRenderer.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/face/AnimojiClip.h"

namespace nimbra {
namespace {

constexpr float MAPPING = 15;  // the share of the way to a frame that the face goes in a second
constexpr float kUnseenLag = 0.1f;  // seconds of a mouth behind its voice
constexpr char kIdleClip[] = "Blendshapes/bytes/faceinfo-idle.bytes";

// A file that can't be read counts as empty bytes, which give no frames, so AnimojiClip throws.
// The error is logged and the result is null, which OnUpdate skips.
std::shared_ptr<const AnimojiClip> LoadIdleClip() try {
  FaceFrames frames;
  BlendshapeDriver::LoadBlendShapeDataList(BuiltIn().Read(kIdleClip).value_or(""), frames, 1);
  return std::make_shared<AnimojiClip>(std::move(frames), false, true);
} catch (const std::exception& error) {
  PrintError("Load blend shape failed: {0} - {1}", kIdleClip, error.what());
  return nullptr;
}

}  // namespace

void BlendshapeDriver::FindFaceMeshes() {
  skinnedMeshRenderer.clear();
  BlendShapePre.clear();
  std::vector<SceneObject*> parts = object->Children();
  parts.push_back(object);
  for (const SceneObject* part : parts) {
    MeshRenderer* renderer = part->Get<MeshRenderer>();
    if (!renderer || renderer->ShapeCount() == 0) continue;
    const std::string& first = renderer->mesh->shapeNames.front();
    skinnedMeshRenderer.push_back(renderer);
    // "blendShape1.jawOpen" gives the prefix "blendShape1."; a name without a dot becomes a prefix
    // as a whole.
    BlendShapePre.push_back(first.substr(0, first.find('.')) + ".");
  }
}

void BlendshapeDriver::Init() {
  speed_ = 1;
  // The two public lists can differ in length. Binding just as many meshes as both cover keeps the
  // indexing below in range.
  bindings_.assign(std::min(skinnedMeshRenderer.size(), BlendShapePre.size()), {});
  for (size_t i = 0; i < bindings_.size(); ++i) {
    const MeshRenderer* mesh = skinnedMeshRenderer[i].Get();
    for (int shape = 0; mesh && shape < BlendShapeData::MAX_INDEX; ++shape) {
      const std::string name(BlendShapeData::GetBlendShapeName(shape));
      const int index = mesh->ShapeIndex(BlendShapePre[i] + name);
      // Shapes that the mesh lacks are left out here, so Sample needs no check for them.
      if (index >= 0) bindings_[i].push_back({shape, index});
    }
  }
  // A loaded clip is kept for later calls; after a failed load the next Init tries again.
  if (!idleClip_) idleClip_ = LoadIdleClip();
  StartIdleAnimation();
}

float BlendshapeDriver::PlayBlendByUrl(const std::string& jsonUrl, const std::string& voiceUrl,
                                       Callback<> finishCallBack, bool loop) {
  speed_ = 1;
  jsonUrl_ = jsonUrl;
  StopAudio();
  turn_.Cancel();

  std::shared_ptr<const AnimojiClip> clip;
  try {
    FaceFrames frames;
    Load(jsonUrl, frames);
    clip = std::make_shared<AnimojiClip>(std::move(frames), IsAdjustBlendshapes, loop);
  } catch (const std::exception& error) {
    PrintError("Load blend shape failed: {0} - {1}", jsonUrl, error.what());
    turn_ = {};
    finishCallBack();
    return 0;
  }

  PrintProgress(Severity::Warning, "BlendShapeDriver - PlayBlendByUrl - {0}", jsonUrl);
  PlayClip(clip, false);
  turn_ = Completion::Pending();
  turn_.Then(this, std::move(finishCallBack));
  OnSpeak(!voiceUrl.empty());
  dueVoiceUrl_ = voiceUrl;
  // Tried at once. If the clock stands still, the URL stays in dueVoiceUrl_ and OnUpdate tries
  // again.
  StartDueVoice();
  return clip->Length;
}

// A turn may start in the frame of a pause. Its face then stands still, and so must its voice.
void BlendshapeDriver::StartDueVoice() {
  if (dueVoiceUrl_.empty() || Now().scale == 0) return;
  // Emptied before playing, so that the voice starts once and not again in each update.
  const std::string url = std::exchange(dueVoiceUrl_, {});
  AudioManager::S().PlatformPlayAudio(DownloadManager::GetFilePath(url));
  // This reader deletes a damaged file.
  if (!AudioManager::S().TeacherVoice().IsPlaying()) DownloadManager::S().GetDownloadedAudio(url);
}

float BlendshapeDriver::GetAnimojiTime() const { return current_ ? current_->Length : 0; }

void BlendshapeDriver::StopAnimation() {
  StopAudio();
  StartIdleAnimation();
}

void BlendshapeDriver::StartIdleAnimation() {
  OnSpeak(false);
  PlayClip(idleClip_, true);
}

void BlendshapeDriver::PlayClip(std::shared_ptr<const AnimojiClip> clip, bool idle) {
  // An idle clip or a null one will not complete the turn in Finish, so whoever waits for it is
  // released here.
  if (idle || !clip) turn_.Cancel();
  current_ = std::move(clip);
  isIdlePlaying_ = idle;
  position_ = 0;
}

void BlendshapeDriver::StopAudio() {
  // Otherwise a voice that is waiting for the end of a pause would still start after the stop.
  dueVoiceUrl_.clear();
  AudioManager::S().PlatformStopAudio();
}

void BlendshapeDriver::PauseAudio() { Platform().PauseAudio(); }
void BlendshapeDriver::ResumeAudio() { Platform().ResumeAudio(); }

void BlendshapeDriver::OnUpdate() {
  StartDueVoice();
  if (!current_) return;
  CatchUpWithVoice();
  // Taken before position_ advances, so the clip's last frame is sampled once more before Finish
  // runs.
  const bool finished = current_->IsFinished(position_);
  Sample(*current_, position_);
  position_ += Now().delta * speed_;
  if (finished) Finish();
}

// A long frame counts in full for the voice, but not for the lesson.
void BlendshapeDriver::CatchUpWithVoice() {
  const AudioSource& voice = AudioManager::S().TeacherVoice();
  if (isIdlePlaying_ || !voice.IsPlaying() || Now().delta == 0) return;
  // With the voice at 1.5 s and a frame of 0.3 s, this is 1.2. A position_ of 1.0 is more than 0.1
  // behind and jumps to 1.2. The face is only moved forward, never held back for a late voice.
  const float heard = voice.Time() - Now().delta;  // when this frame began
  if (heard > position_ + kUnseenLag) position_ = heard;
}

void BlendshapeDriver::OnDestroy() { turn_.Cancel(); }

void BlendshapeDriver::Sample(const AnimojiClip& clip, float time) {
  const BlendShapeData& frame = clip.GetFrame(time);
  // At 0.02 s a frame this is 0.3: a weight on its way from 0 to 100 goes to 30, then to 51. In a
  // pause it is 0 and the face stands still.
  const float share = Now().delta * MAPPING;
  for (size_t i = 0; i < bindings_.size(); ++i) {
    MeshRenderer* mesh = skinnedMeshRenderer.at(i).Get();
    if (!mesh) continue;
    for (const auto [shape, index] : bindings_[i]) {
      const float from = mesh->ShapeWeight(index), to = clip.Weight(frame, shape);
      if (from != to) mesh->SetShapeWeight(index, Lerp(from, to, share));
    }
  }
  if (const std::optional<Quat> turn = AnimojiClip::HeadTurn(frame)) {
    object->SetLocalRotation(Lerp(object->LocalRotation(), *turn, share));
  }
}

void BlendshapeDriver::Finish() {
  PrintProgress(Severity::Warning, "BlendShapeDriver - finished - {0}", jsonUrl_);
  // Cleared before the waiting code runs. If that starts a new turn, current_ is set again and the
  // check below leaves the new turn alone. An idle clip completes nothing and simply starts over.
  current_ = nullptr;
  if (!isIdlePlaying_) Completion(turn_).Complete();  // a copy: the next turn may start in there
  if (!current_) StartIdleAnimation();
}

}  // namespace nimbra
