/*
 * Makes a fixed number of copies of a template up front, lends them out and takes them back.
 * Waiting copies are hidden below the root; `NextAvailableObject` shows one and
 * `ReturnObjectToPool` hides it again. What is lent out is not tracked, so an object comes back
 * only if its user returns it.
 */
#include "nimbra/effects/SceneObjectPool.h"

namespace nimbra {

SceneObjectPool::SceneObjectPool(std::string name, SceneObject* objectTemplate, int initialCount,
                                 int maxSize, SceneObject* root)
    : poolName(std::move(name)),
      poolSize(initialCount),
      maxSize(maxSize),
      poolRoot(root),
      poolObjectTemplate(objectTemplate) {
  // Without a template each new instance is null, which `AddObjectToPool` ignores, so the pool
  // stays empty.
  for (int i = 0; i < initialCount; ++i) AddObjectToPool(NewObjectInstance());
}

SceneObject* SceneObjectPool::NextAvailableObject() {
  // Waiting copies may have been destroyed from elsewhere. They are dropped here and not replaced,
  // so the pool shrinks.
  std::erase_if(availableObjStack, [](const Ref<SceneObject>& object) { return !object; });
  if (availableObjStack.empty()) {
    LogWarning("No object available & cannot grow pool: " + poolName);
    return nullptr;
  }
  const Ref<SceneObject> object = availableObjStack.back();
  availableObjStack.pop_back();
  // The object is still below the pool's root; the user moves it where it is needed.
  object->SetActive(true);
  return object;
}

void SceneObjectPool::ReturnObjectToPool(const std::string& name, SceneObject* object) {
  if (name == poolName) return AddObjectToPool(object);
  LogError("Trying to add object to incorrect pool " + poolName + " ");
}

SceneObject* SceneObjectPool::NewObjectInstance() const {
  return poolObjectTemplate ? poolObjectTemplate->Clone(nullptr) : nullptr;
}

void SceneObjectPool::AddObjectToPool(SceneObject* object) {
  // One that is returned twice must not be handed to two users.
  if (!object || std::ranges::count(availableObjStack, object, &Ref<SceneObject>::Get)) return;
  object->SetActive(false);
  availableObjStack.emplace_back(object);
  object->SetParent(poolRoot);
}

}  // namespace nimbra
