/*
 * Plays one clip of a set by writing its tracks to objects found by name. Play looks up the clip
 * and its targets, starts the playhead and poses at once; OnAnimate then follows a trigger,
 * advances, poses, runs the cues passed and goes on to the next clip. Poses and cues may call Play
 * themselves, so the loops check after each step that their state is still the current one.
 */
#include "engine/motion/Animator.h"

#include "engine/core/Clock.h"
#include "engine/core/Fields.h"
#include "engine/motion/Clip.h"

namespace engine {

void Animator::Describe(Fields& fields) {
  fields("clips", clips)("speed", speed)("realTime", realTime);
  fields.Operation<std::string>("Play", [this](std::string state) { Play(state); });
  fields.Operation<std::string>("SetTrigger", [this](std::string name) { SetTrigger(name); });
}

Completion Animator::Play(std::string_view state, float normalizedTime) {
  const Clip* clip = clips ? clips->Find(state) : nullptr;
  restarts_ = false;
  targets_.clear();
  if (!clip) {
    // A missing set of clips has had its line.
    if (clips) LogWarning(object->name + " has no state " + std::string(state));
    clip_ = nullptr;
    playhead_.Stop();
    return {};
  }

  // Shares ownership of the whole set while pointing at one clip in it, so the clip outlives a
  // change of `clips`.
  clip_ = {clips, clip};
  for (const Clip::Track& track : clip->tracks) {
    // A missing object still takes its slot, since targets and tracks are matched by index.
    targets_.emplace_back(track.target.empty() ? object : object->Find(track.target));
    if (!targets_.back()) LogWarning(clip->name + " finds no object named " + track.target);
  }
  const Completion done =
      playhead_.Start(*this, clip->length, clip->loops, normalizedTime * clip->length);
  Pose();
  return done;
}

void Animator::SetTrigger(const std::string& name) {
  // Cleared first, so a trigger set twice is held once and used once.
  ResetTrigger(name);
  triggers_.push_back(name);
}

void Animator::ResetTrigger(const std::string& name) { std::erase(triggers_, name); }

std::string Animator::State() const { return clip_ ? clip_->name : ""; }

bool Animator::IsIn(std::string_view state) const {
  // Compares the clips themselves, so after `clips` is replaced the old state is no longer in the
  // new set.
  return clip_ && clips && clips->Find(state) == clip_.get();
}

float Animator::Length() const { return clip_ ? clip_->length : 0; }

float Animator::NormalizedTime() const {
  if (Length() <= 0) return speed < 0 ? 0 : 1;
  const float share = playhead_.Elapsed() / Length();
  if (!playhead_.Finished()) return share;
  // Rounding may stop a finished clip just short: 0.9999 is reported as 1, and 0.0001 when played
  // backwards as 0.
  return share < 0.5f ? std::min(share, 0.0f) : std::max(share, 1.0f);
}

void Animator::OnEnable() {
  if (restarts_ && clips && !clips->start.empty()) Play(clips->start);
}

void Animator::OnDisable() {
  // Merely switched off, it keeps its state; hidden, it forgets state and triggers and will start
  // over.
  if (Alive() && object->IsShown()) return;
  playhead_.Stop();
  clip_ = nullptr;
  triggers_.clear();
  restarts_ = true;
}

void Animator::OnAnimate() {
  FollowTriggers();
  if (!clip_) return;
  const uint32_t turn = playhead_.Turn();
  const float delta = realTime ? Now().realDelta : Now().delta;
  playhead_.Advance(delta * speed, [this, before = playhead_.Time()](const auto& stretch) {
    // A clip that is over leaves its objects to others.
    if (playhead_.Time() != before) Pose();
    RunCues(stretch);
  });
  // If a pose or a cue has started something else, the old clip's `next` no longer counts.
  if (turn == playhead_.Turn() && playhead_.Finished() && !clip_->next.empty()) {
    Play(std::string(clip_->next));
  }
}

void Animator::FollowTriggers() {
  if (triggers_.empty() || !clips) return;
  for (const ClipSet::Trigger& trigger : clips->triggers) {
    // The state is tested before the trigger is erased, so one that doesn't fit yet stays set. The
    // first fitting entry in the set's order wins, one a frame.
    if ((trigger.from.empty() || IsIn(trigger.from)) && std::erase(triggers_, trigger.name)) {
      Play(trigger.to);
      return;
    }
  }
}

// Showing an object and running a cue are somebody else's code, which may change the state.
void Animator::Pose() {
  const uint32_t turn = playhead_.Turn();
  for (size_t i = 0; turn == playhead_.Turn() && i < targets_.size(); ++i) {
    const Clip::Track& track = clip_->tracks[i];
    if (targets_[i]) track.write(*targets_[i], track.ValueAt(playhead_.Time()));
  }
}

void Animator::RunCues(const Playhead::Stretch& stretch) {
  // Holds the clip while its cues run, as a cue may replace `clip_` and with it drop the last
  // other owner.
  const std::shared_ptr<const Clip> clip = clip_;
  for (size_t i = 0; clip && clip == clip_ && i < clip->cues.size(); ++i) {
    if (!stretch.Passes(clip->cues[i].time)) continue;
    Guarded([&] {
      Event<> cue;
      ReadField(cue, clip->cues[i].operations, {*object, *object->Root(), BuiltIn()});
      cue();
    });
  }
}

}  // namespace engine
