#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Assets.h"
#include "engine/core/Math.h"
#include "engine/motion/Ease.h"

namespace engine {

class SceneObject;

// Keyframes for the objects of a screen. README.md beside this file describes how they are written.
struct Clip {
  struct Track {
    struct Key {
      float time;
      Vec4 value;
      Ease ease;  // of the way to this key
    };

    std::string target;  // an object at or below the animator's; empty: that one
    void (*write)(SceneObject& target, Vec4 value);
    std::vector<Key> keys;  // at least one

    Vec4 ValueAt(float time) const;
  };
  struct Cue {
    float time;
    std::string operations;  // as a screen binds them
  };

  std::string name;
  float length = 0;
  bool loops = false;
  std::string next;  // the clip that follows by itself
  std::vector<Track> tracks;
  std::vector<Cue> cues;
};

// The clips of one file, which are the states of an animator, and the triggers between them.
struct ClipSet {
  struct Trigger {
    std::string name;
    std::string from;  // empty: any state
    std::string to;
  };

  static std::shared_ptr<ClipSet> Load(Assets& assets, const std::string& path);

  const Clip* Find(std::string_view name) const;  // without regard to case

  std::string start;
  std::vector<Clip> clips;
  std::vector<Trigger> triggers;
};

}  // namespace engine
