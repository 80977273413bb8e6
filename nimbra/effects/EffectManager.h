#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "nimbra/effects/ObjectPool.h"
#include "nimbra/framework/XSingleton.h"

namespace nimbra {

// One instance of the screen "Particles/" + `Name`.
struct Effect {
  int ID = 0;  // names the instance, not one play of it
  std::string Name;
  Ref<SceneObject> EffectGO;
  Vec3 scale{1};  // of its last play, below the manager
};

// Plays particle effects and keeps each for the next time once its emitters have stopped.
// Its object is a canvas over the lesson and under the notices, so effects are in canvas units.
class EffectManager : public XSingleton<EffectManager> {
 public:
  // Both give the instance's id; 0, with a line in the log, when there is no such effect.
  int PlayEffect(const std::string& name, SceneObject* root, Vec3 localPosition);
  // With scale 0 the instance stays as big as it was.
  int PlayEffect(const std::string& name, Vec3 worldPosition, float scale = 0);

  void StopEffect(int id);
  void StopEffect(std::shared_ptr<Effect> effect);
  void StopAllEffects();  // a looping one would else outlive its course

 private:
  void OnCreate() override;
  void OnUpdate() override;
  std::shared_ptr<Effect> GetEffect(const std::string& name);
  std::shared_ptr<Effect> InitEffect(const std::string& name);
  int Start(std::shared_ptr<Effect> effect);

  int _effectID = 0;
  std::vector<std::shared_ptr<Effect>> _playingEffectList;
  std::map<std::string, std::shared_ptr<ObjectPool<std::shared_ptr<Effect>>>> _effectPoolDic;
};

}  // namespace nimbra
