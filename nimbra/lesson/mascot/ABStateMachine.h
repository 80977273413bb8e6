#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/schema/Messages.h"

namespace engine {
class ModelAnimation;
struct ModelClip;
}  // namespace engine

namespace nimbra {

// The named animations of one model, each a row of clips that come from bundles when they are
// first needed. Whoever runs one of its routines keeps the machine alive.
class ABStateMachine {
 public:
  struct State {
    std::vector<std::string> StateFilePath;
    bool Loop = false;  // its last clip
    std::vector<std::shared_ptr<const ModelClip>> clips;
  };

  ABStateMachine(const Assetbundle::AnimatorConfig& config, ModelAnimation* ani);

  explicit operator bool() const;  // the model is still there

  Routine Init(std::vector<std::string> states);  // loads them ahead
  static Routine LoadState(State& state);
  State* ChangeState(State* state) { return Current = state; }
  // Ends after its last clip, or when another state has begun. `begin` comes before each clip.
  Routine PlayState(std::string name, std::function<void()> begin = {});

 private:
  std::map<std::string, State> States;
  Ref<ModelAnimation> Ani;
  State* Current = nullptr;
};

}  // namespace nimbra
