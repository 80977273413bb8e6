/*
 * Holds two separate registries of pools: one keyed by element type, for handles of any class, and
 * one keyed by name, for scene objects. The templates work on the first and the overloads with a
 * name on the second. In both, a pool has to be created before `Get` can give anything but null.
 */
#pragma once

#include <map>
#include <memory>
#include <string>
#include <typeindex>

#include "nimbra/effects/ObjectPool.h"
#include "nimbra/effects/SceneObjectPool.h"
#include "nimbra/framework/XSingleton.h"

namespace nimbra {

// Finds pools by the type of their elements, and pools of scene objects by name. A new pool
// replaces the one that was there, which lives on for those who hold it.
class ObjectPoolManager : public XSingleton<ObjectPoolManager> {
 public:
  template <class M>
  using Pool = ObjectPool<std::shared_ptr<M>>;

  template <class M>
  std::shared_ptr<Pool<M>> CreatePool(typename Pool<M>::Action onGet = {},
                                      typename Pool<M>::Action onRelease = {}) {
    const auto pool = std::make_shared<Pool<M>>(std::move(onGet), std::move(onRelease));
    // There is one entry per type, so after two calls for the same M, `GetPool<M>` finds the
    // second pool. Whoever needs both must keep the returned pointers.
    m_ObjectPools[typeid(M)] = pool;
    return pool;
  }
  template <class M>
  std::shared_ptr<Pool<M>> GetPool() const {
    const auto entry = m_ObjectPools.find(typeid(M));
    if (entry == m_ObjectPools.end()) return nullptr;
    // The cast holds because `CreatePool` is the only writer of the map and stores a `Pool<M>`
    // under `typeid(M)`.
    return std::static_pointer_cast<Pool<M>>(entry->second);
  }
  template <class M>
  std::shared_ptr<M> Get() {
    const auto pool = GetPool<M>();
    // Null means either no pool or an empty one; the caller then has to make the element itself.
    return pool ? pool->Get() : nullptr;
  }
  template <class M>
  void Release(std::shared_ptr<M> element) {
    // Without a pool the element is dropped, and it is destroyed if this was its last owner.
    if (const auto pool = GetPool<M>()) pool->Release(std::move(element));
  }

  std::shared_ptr<SceneObjectPool> CreatePool(const std::string& name, int initialSize, int maxSize,
                                              SceneObject* objectTemplate);
  std::shared_ptr<SceneObjectPool> GetPool(const std::string& name) const;
  SceneObject* Get(const std::string& name);
  void Release(const std::string& name, SceneObject* released);
  SceneObject* PoolRootObject();

 private:
  Ref<SceneObject> m_PoolRootObject;
  // A `shared_ptr<void>` remembers how to delete what it was made from, so pools of different
  // types can share the map and are still destroyed properly.
  std::map<std::type_index, std::shared_ptr<void>> m_ObjectPools;
  std::map<std::string, std::shared_ptr<SceneObjectPool>> m_SceneObjectPools;
};

}  // namespace nimbra
