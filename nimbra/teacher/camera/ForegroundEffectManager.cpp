#include "nimbra/teacher/camera/ForegroundEffectManager.h"

#include "engine/core/Fields.h"
#include "engine/screen/Screen.h"

namespace nimbra {

void ForegroundEffect::Describe(Fields& fields) {
  fields("EffectName", EffectName)("LifeTime", LifeTime);
}

void ForegroundEffectManager::ShowForegroundEffect(const std::string& name) {
  if (effects_[name]) return;
  if (SceneObject* made = Instantiate("Prefabs/FgEffect/" + name)) {
    effects_[name] = made->GetOrAdd<ForegroundEffect>();
  }
}

void ForegroundEffectManager::OnUpdate() {
  for (const auto& [name, effect] : effects_) {
    if (!effect) continue;
    effect->CurrentTime += Now().delta;
    if (effect->CurrentTime >= effect->LifeTime) effect->object->Destroy();
  }
}

}  // namespace nimbra
