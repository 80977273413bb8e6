/*
 * Turns a configuration of named states into rows of clips, loads these from bundles and plays a
 * row clip by clip on one model. `PlayState` loads what is still lacking, then makes its state
 * `Current`; that pointer is how a later state ends the loop of an earlier one.
 */
#include "nimbra/lesson/mascot/ABStateMachine.h"

#include "engine/model/ModelAnimation.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/schema/assetbundle.pb.h"

namespace nimbra {

ABStateMachine::ABStateMachine(const Assetbundle::AnimatorConfig& config, ModelAnimation* ani)
    : Ani(ani) {
  for (const auto& [name, state] : config.anstate())
    States[name] = {{state.state_file_path().begin(), state.state_file_path().end()}, state.loop()};
}

ABStateMachine::operator bool() const { return Ani; }

Routine ABStateMachine::Init(std::vector<std::string> states) {
  for (const std::string& name : states)
    if (States.contains(name)) co_await LoadState(States[name]);
}

Routine ABStateMachine::LoadState(State& state) {
  // What was missing the last time may have reached the cache since.
  if (state.clips.size() == state.StateFilePath.size()) co_return;
  // Gathered aside, so that a poorer retry loses nothing: if 2 of 3 clips are there and this round
  // gets only 1, the 2 stay.
  std::vector<ModelAnimation::Clip> clips;
  for (const std::string& path : state.StateFilePath) {
    PrintProgress(Severity::Error, "--++Load:{0}", path);
    const auto loader = AssetBundleManager::S().GetLoaderByPath(path);
    if (!loader) continue;
    const auto request = loader->LoadAssetAsync();
    co_await request;
    if (const auto clip = ClipOf(request.Asset())) clips.push_back(clip);
  }
  if (clips.size() > state.clips.size()) state.clips = std::move(clips);
}

Routine ABStateMachine::PlayState(std::string name, std::function<void()> begin) {
  if (!Ani) co_return;
  if (!States.contains(name)) co_return PrintError("No config of {0}", name);
  // Nodes of a map stay in place, so the reference survives the waits below.
  State& state = States[name];
  co_await LoadState(state);

  ChangeState(&state);
  // Tested again before each clip, since the model may go or the state change during the last one.
  for (size_t i = 0; i < state.clips.size() && Ani && Current == &state; ++i) {
    if (begin) begin();
    // During a pause it moves on real time: that is when it has something to say.
    const bool loop = state.Loop && i + 1 == state.clips.size();
    co_await Play(Ani, state.clips[i], Now().scale > 0.1f, loop);
  }
}

}  // namespace nimbra
