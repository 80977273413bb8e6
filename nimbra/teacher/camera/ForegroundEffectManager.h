#pragma once

#include <map>
#include <string>

#include "nimbra/framework/XSingleton.h"

namespace nimbra {

// On the top object of "Prefabs/FgEffect/" + name: says how long it stays.
class ForegroundEffect final : public Component {
 public:
  void Describe(Fields& fields) override;

  std::string EffectName;
  float LifeTime = 3;
  float CurrentTime = 0;
};

// Shows effects in front of everything for a while, one of each name at a time.
class ForegroundEffectManager final : public XSingleton<ForegroundEffectManager> {
 public:
  ForegroundEffectManager() { NotDestroy = false; }

  void ShowForegroundEffect(const std::string& name);

 private:
  void OnUpdate() override;

  std::map<std::string, Ref<ForegroundEffect>> effects_;
};

}  // namespace nimbra
