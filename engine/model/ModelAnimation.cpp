/*
 * Plays clips by blending them into the transforms and shape weights of the objects below its own.
 * CrossFade appends a track, OnAnimate moves times and weights on, and Pose mixes the tracks from
 * oldest to newest and writes the result. They meet in targets_: TargetOf gives each animated
 * property one index there, with the value that it had at first, and Pose keeps its arrays in the
 * same order.
 */
#include "engine/model/ModelAnimation.h"

#include "engine/core/Clock.h"
#include "engine/core/Fields.h"
#include "engine/model/MeshRenderer.h"

namespace engine {
namespace {

using Property = ModelClip::Property;

Vec4 Read(const SceneObject& object, Property property, int shape) {
  if (property == Property::Position) return {object.LocalPosition(), 0};
  if (property == Property::Scale) return {object.LocalScale(), 0};
  if (const Quat turn = object.LocalRotation(); property == Property::Rotation) {
    return {turn.x, turn.y, turn.z, turn.w};
  }
  const MeshRenderer* mesh = object.Get<MeshRenderer>();
  return Vec4(mesh ? mesh->ShapeWeight(shape) : 0);
}

void Write(SceneObject& object, Property property, int shape, Vec4 value) {
  if (property == Property::Position) return object.SetLocalPosition(value);
  if (property == Property::Scale) return object.SetLocalScale(value);
  if (property == Property::Rotation) {
    // Quat takes w first, while the vector keeps it last.
    return object.SetLocalRotation({value.w, value.x, value.y, value.z});
  }
  if (MeshRenderer* mesh = object.Get<MeshRenderer>()) mesh->SetShapeWeight(shape, value.x);
}

}  // namespace

void ModelAnimation::Describe(Fields& fields) {
  fields("clip", clip)("clips", clips)("autoplay", autoplay)("loops", loops)("speed", speed);
  fields.Operation<std::string>("Play", [this](const std::string& name) { Play(name); });
}

ModelAnimation::Clip ModelAnimation::Find(std::string_view name) const {
  for (const Clip& known : clips)
    if (known && known->name == name) return known;
  return clip && clip->name == name ? clip : nullptr;
}

Completion ModelAnimation::CrossFade(std::string_view name, float fade, bool loop) {
  if (Clip next = Find(name)) return CrossFade(std::move(next), fade, loop);
  LogWarning(object->name + " has no clip " + std::string(name));
  return {};
}

Completion ModelAnimation::CrossFade(Clip next, float fade, bool loop) {
  if (!next) {
    LogWarning(object->name + " has no clip to play");
    return {};
  }

  // Such a track starts at full weight, so OnAnimate never divides by a fade of 0.
  const bool atOnce = fade <= 0 || tracks_.empty();
  if (atOnce) tracks_.clear();
  tracks_.push_back({std::move(next), loop, fade, atOnce ? 1.0f : 0.0f});
  Unsettle();
  round_.Cancel();
  return round_ = IsLive() ? Completion::Pending() : Completion();
}

void ModelAnimation::Seek(float seconds) {
  if (tracks_.empty()) return;
  tracks_.back().time = seconds;
  Unsettle();
}

void ModelAnimation::Stop() {
  // Leaves the objects in the pose of this moment, which the tracks are needed for.
  Pose();
  tracks_.clear();
  round_.Cancel();
}

// Tracks stay, so a later Pose writes over the rest values unless Stop came first.
void ModelAnimation::Rest() {
  for (const Target& target : targets_)
    if (target.object) Write(*target.object, target.property, target.shape, target.rest);
  Unsettle();
}

bool ModelAnimation::IsPlaying() const {
  return !tracks_.empty() && (tracks_.back().loop || tracks_.back().time < Current()->length);
}

void ModelAnimation::OnStart() {
  if (autoplay && tracks_.empty()) CrossFade(clip, 0, loops);
}

void ModelAnimation::OnDisable() {
  Poser::OnDisable();
  round_.Cancel();
}

void ModelAnimation::OnAnimate() {
  if (tracks_.empty()) return;
  const float delta = Now().delta;
  for (Track& track : tracks_) {
    track.time = std::max(track.time + delta * speed, 0.0);
    // A fade of 0.5 at a delta of 0.1 adds 0.2 each time, whatever the speed.
    if (track.weight < 1) track.weight = std::min(track.weight + delta / track.fade, 1.0f);
  }
  while (tracks_.size() > 1 && tracks_[1].weight >= 1) tracks_.erase(tracks_.begin());
  Unsettle();
  // Only Pose wraps the time, so a looping track gets here too, once its first pass is over. Works
  // on a copy of the handle, so that round_ may be replaced meanwhile.
  if (tracks_.back().time >= tracks_.back().clip->length) Completion(round_).Complete();
}

int ModelAnimation::TargetOf(const ModelClip::Channel& channel) {
  SceneObject* node = nullptr;
  for (int i = 0; !node && i < object->ChildCount(); ++i)
    node = object->Child(i)->Find(channel.node);
  if (!node) return -1;
  const auto known = std::ranges::find_if(targets_, [&](const Target& target) {
    return target.object == node && target.property == channel.property &&
           target.shape == channel.shape;
  });
  const int index = static_cast<int>(known - targets_.begin());
  if (known == targets_.end()) {
    // Reads the rest value at the first meeting, before Pose has written to this target.
    targets_.push_back(
        {node, channel.property, channel.shape, Read(*node, channel.property, channel.shape)});
  }
  return index;
}

void ModelAnimation::Pose() {
  if (tracks_.empty()) return;
  for (Track& track : tracks_) {
    // Looks each channel up once in a track's life; a -1 is kept too, so that targets and channels
    // stay in step.
    for (size_t i = track.targets.size(); i < track.clip->channels.size(); ++i) {
      track.targets.push_back(TargetOf(track.clip->channels[i]));
    }
  }
  std::vector<Vec4> rest;
  for (const Target& target : targets_) rest.push_back(target.rest);

  std::vector<Vec4> pose = rest;
  for (const Track& track : tracks_) {
    const float length = track.clip->length;
    // Time 2.5 in a looping clip of length 1 reads 0.5; a length of 0 would make fmod return NaN.
    const float time = track.loop && length > 0 ? std::fmod(track.time, length) : track.time;
    // What a track has no channel for goes back to rest as the track fades in.
    std::vector<Vec4> own = rest;
    for (size_t i = 0; i < track.targets.size(); ++i) {
      if (track.targets[i] >= 0) own[track.targets[i]] = track.clip->channels[i].At(time);
    }
    // Eases the fade at both ends: a weight of 0.25 gives a share of about 0.16.
    const float share = glm::smoothstep(0.0f, 1.0f, track.weight);
    for (size_t i = 0; i < pose.size(); ++i) {
      const Property property = targets_[i].property;
      // What one of both hides never shrinks away: a face would sink into its head.
      const bool hides = property == Property::Scale && (pose[i] == Vec4(0)) != (own[i] == Vec4(0));
      // When one side hides, the rounded share is 0 or 1 and the scale jumps halfway through the
      // fade.
      pose[i] = ModelClip::Mix(property, pose[i], own[i], hides ? std::round(share) : share);
    }
  }
  for (size_t i = 0; i < pose.size(); ++i) {
    const Target& target = targets_[i];
    if (target.object) Write(*target.object, target.property, target.shape, pose[i]);
  }
}

}  // namespace engine
