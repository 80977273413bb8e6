/*
 * Keeps scene object pools by name and passes requests on to them. `CreatePool` fills its pool at
 * once, with the copies below one shared root, and `Get` and `Release` then look the pool up again
 * by name. An unknown name or a used-up pool leads to a line in the log and, from `Get`, to null.
 */
#include "nimbra/effects/ObjectPoolManager.h"

namespace nimbra {

std::shared_ptr<SceneObjectPool> ObjectPoolManager::CreatePool(const std::string& name,
                                                               int initialSize, int maxSize,
                                                               SceneObject* objectTemplate) {
  return m_SceneObjectPools[name] = std::make_shared<SceneObjectPool>(
             name, objectTemplate, initialSize, maxSize, PoolRootObject());
}

std::shared_ptr<SceneObjectPool> ObjectPoolManager::GetPool(const std::string& name) const {
  const auto entry = m_SceneObjectPools.find(name);
  return entry == m_SceneObjectPools.end() ? nullptr : entry->second;
}

SceneObject* ObjectPoolManager::Get(const std::string& name) {
  const auto pool = GetPool(name);
  if (!pool) {
    LogError("Invalid pool name specified: " + name);
    return nullptr;
  }
  SceneObject* next = pool->NextAvailableObject();
  if (!next)
    LogWarning("No object available in pool. Consider setting fixedSize to false.: " + name);
  return next;
}

void ObjectPoolManager::Release(const std::string& name, SceneObject* released) {
  // The name is also the pool's own, given to it in `CreatePool`, so the pool's check of the name
  // passes.
  if (const auto pool = GetPool(name)) return pool->ReturnObjectToPool(name, released);
  LogWarning("No pool available with name: " + name);
}

SceneObject* ObjectPoolManager::PoolRootObject() {
  // The root is made when the first pool needs it, below the manager's own object.
  if (!m_PoolRootObject) m_PoolRootObject = SceneObject::Make("ObjectPool", object);
  return m_PoolRootObject;
}

}  // namespace nimbra
