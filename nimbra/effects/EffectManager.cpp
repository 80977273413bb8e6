/*
 * Plays particle effects and recycles their instances through one pool per effect name. Both
 * `PlayEffect` overloads take an instance from `GetEffect`, place it and pass it to `Start`, which
 * restarts its emitters and puts it in `_playingEffectList`. `OnUpdate` looks through that list
 * and hands whatever has finished to `StopEffect`, which hides it, moves it back below the manager
 * and releases it to the pool of its name. An instance is thus either in the playing list or at
 * rest in its pool.
 */
#include "nimbra/effects/EffectManager.h"

#include "engine/draw/Canvas.h"
#include "engine/motion/ParticleEmitter.h"
#include "engine/screen/Screen.h"
#include "nimbra/effects/ObjectPoolManager.h"
#include "nimbra/framework/UIManager.h"

namespace nimbra {
namespace {

constexpr int kAboveTheLesson = 150;  // see resources/Managers/UIManager.xml

std::vector<ParticleEmitter*> EmittersOf(const Effect& effect) {
  return effect.EffectGO->FindAllBelow<ParticleEmitter>(Among::Shown);
}

// Also true when no shown emitter is found, so an effect without one is stopped at the next
// update.
bool IsFinished(const Effect& effect) {
  return std::ranges::none_of(EmittersOf(effect), &ParticleEmitter::IsPlaying);
}

}  // namespace

void EffectManager::OnCreate() {
  XSingleton::OnCreate();
  Canvas* canvas = object->GetOrAdd<Canvas>();
  canvas->sortOrder = kAboveTheLesson;
  canvas->SetCamera(UIManager::S().UICamera);
}

int EffectManager::PlayEffect(const std::string& name, SceneObject* root, Vec3 localPosition) {
  // Without a root nothing is fetched, so no instance leaves its pool without being played.
  std::shared_ptr<Effect> effect = root ? GetEffect(name) : nullptr;
  if (!effect) return 0;
  effect->EffectGO->SetParent(root, Keep::World);
  effect->EffectGO->SetLocalPosition(localPosition);
  return Start(std::move(effect));
}

int EffectManager::PlayEffect(const std::string& name, Vec3 worldPosition, float scale) {
  std::shared_ptr<Effect> effect = GetEffect(name);
  if (!effect) return 0;
  // The size is kept in the record and outlasts the pool: an instance played at 2 and later reused
  // with scale 0 appears at 2 again.
  if (scale != 0) effect->scale = Vec3(scale);
  effect->EffectGO->SetPosition(worldPosition);
  effect->EffectGO->SetLocalScale(effect->scale);
  return Start(std::move(effect));
}

void EffectManager::StopEffect(int id) {
  const auto effect = std::ranges::find(_playingEffectList, id, &Effect::ID);
  if (effect != _playingEffectList.end()) StopEffect(*effect);
}

// Takes the pointer by value: `StopAllEffects` passes an element of the very list that is erased
// from here, and the copy keeps the effect alive.
void EffectManager::StopEffect(std::shared_ptr<Effect> effect) {
  if (!effect) return;
  // Remembers whether it was in the list, so that stopping an effect twice does not release it
  // twice. One whose object is gone leaves the list but is not pooled.
  const bool wasPlaying = std::erase(_playingEffectList, effect);
  if (!effect->EffectGO) return;
  effect->EffectGO->SetActive(false);
  const auto pool = _effectPoolDic.find(effect->Name);
  if (pool == _effectPoolDic.end()) return LogError(effect->Name + " have no effect pool.");
  if (!wasPlaying) return;

  // Whatever its parent went through meanwhile, such as shrinking to nothing, must not stick to it.
  effect->EffectGO->SetParent(object, Keep::World);
  effect->EffectGO->SetLocalScale(effect->scale);
  pool->second->Release(std::move(effect));
}

void EffectManager::StopAllEffects() {
  while (!_playingEffectList.empty()) StopEffect(_playingEffectList.back());
}

void EffectManager::OnUpdate() {
  // Runs from the back because `StopEffect` erases the current entry; only entries already visited
  // move up.
  for (size_t i = _playingEffectList.size(); i-- > 0;) {
    const std::shared_ptr<Effect> effect = _playingEffectList[i];
    if (!effect->EffectGO || IsFinished(*effect)) StopEffect(effect);
  }
}

std::shared_ptr<Effect> EffectManager::GetEffect(const std::string& name) {
  auto& pool = _effectPoolDic[name];
  // The pool manager files this pool by type, so the next name's pool takes that place. The
  // reference held in `_effectPoolDic` is what keeps each name's pool reachable.
  if (!pool) pool = ObjectPoolManager::S().CreatePool<Effect>();
  return pool->countInactive() > 0 ? pool->Get() : InitEffect(name);
}

std::shared_ptr<Effect> EffectManager::InitEffect(const std::string& name) {
  SceneObject* instance = Instantiate("Particles/" + name, object);
  if (!instance) return nullptr;
  // Counting up before use makes the first id 1, which leaves 0 to mean failure. A failed load
  // uses up no id.
  return std::make_shared<Effect>(++_effectID, name, instance, instance->LocalScale());
}

int EffectManager::Start(std::shared_ptr<Effect> effect) {
  // Must come before `EmittersOf`, which finds only shown emitters; a pooled instance is still
  // hidden here.
  effect->EffectGO->SetActive(true);
  effect->EffectGO->SetLocalEuler(Vec3(0));
  for (ParticleEmitter* emitter : EmittersOf(*effect)) {
    emitter->Clear();
    emitter->Play();
  }
  return _playingEffectList.emplace_back(std::move(effect))->ID;
}

}  // namespace nimbra
