#pragma once

#include <string>
#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// Describes a pool in set-up data.
struct PoolInfo {
  std::string poolName;
  Ref<SceneObject> poolTemplate;
  int poolSize = 0;
  bool fixedSize = false;
};

// So many copies of one object, which wait hidden below a root. It never grows.
class SceneObjectPool {
 public:
  SceneObjectPool(std::string name, SceneObject* objectTemplate, int initialCount, int maxSize,
                  SceneObject* root);

  SceneObject* NextAvailableObject();  // shown; null when all are in use
  void ReturnObjectToPool(const std::string& name, SceneObject* object);

  const std::string poolName;
  const int poolSize;
  const int maxSize;

 private:
  SceneObject* NewObjectInstance() const;
  void AddObjectToPool(SceneObject* object);

  Ref<SceneObject> poolRoot;
  Ref<SceneObject> poolObjectTemplate;
  Refs<SceneObject> availableObjStack;
};

}  // namespace nimbra
