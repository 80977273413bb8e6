#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Completion.h"
#include "engine/model/ModelClip.h"
#include "engine/model/Poser.h"

namespace engine {

// Plays clips on the objects below its own. A clip that is over keeps its last pose.
class ModelAnimation final : public Poser {
 public:
  using Clip = std::shared_ptr<const ModelClip>;

  ModelAnimation() : Poser(Turn::Clips) {}
  void Describe(Fields& fields) override;

  Clip clip;                // the default one
  std::vector<Clip> clips;  // those that can be played by name
  bool autoplay = false;    // plays the default clip when it starts
  bool loops = false;       // and repeats it
  float speed = 1;

  Clip Find(std::string_view name) const;

  // Starts a clip, which takes over from what plays within `fade` seconds. It completes after its
  // first round; a missing one at once, with a line in the log.
  Completion CrossFade(Clip next, float fade, bool loop = false);
  Completion CrossFade(std::string_view name, float fade, bool loop = false);
  Completion Play(std::string_view name, bool loop = false) { return CrossFade(name, 0, loop); }
  void Seek(float seconds);  // within the clip that plays
  void Stop();               // the bones stay as they are
  void Rest();  // they go to their resting places until the next pose: a copy begins with those

  Clip Current() const { return tracks_.empty() ? nullptr : tracks_.back().clip; }
  bool IsPlaying() const;

 private:
  // One property of one object that some clip has moved.
  struct Target {
    Ref<SceneObject> object;
    ModelClip::Property property;
    int shape;
    Vec4 rest;  // where it goes under a clip that does not move it
  };
  struct Track {
    Clip clip;
    bool loop;
    float fade;
    float weight;
    double time = 0;
    std::vector<int> targets;  // by channel, found at the first pose; -1 for a missing node
  };

  void OnStart() override;
  void OnAnimate() override;
  void OnDisable() override;
  void Pose() override;
  int TargetOf(const ModelClip::Channel& channel);

  std::vector<Target> targets_;
  std::vector<Track> tracks_;  // each lies over those before it
  Completion round_;
};

}  // namespace engine
