#pragma once

#include <string>

#include "engine/core/Stage.h"
#include "engine/core/TypeName.h"
#include "engine/core/World.h"
#include "nimbra/Engine.h"

namespace nimbra {

// What all managers share, whatever their class.
class SingletonBase : public Component {
 public:
  // Destroys the manager with its object; the next use makes a new one.
  void SingletonReset() { object->Destroy(); }

 protected:
  static SceneObject* MakeHome(const std::string& name);
  void Settle(bool isSecond);

  // Whether the manager survives scene loads: cleared in the constructor by one that doesn't.
  bool NotDestroy = true;
};

// The base of every manager: `AudioManager::S()` finds the one on the stage or makes it.
//
// A manager that has a screen "Managers/" + its class name is made from it, so it can have parts
// and tuned fields. One that overrides `OnCreate` calls this class's first.
template <class T>
class XSingleton : public SingletonBase {
 public:
  static T& S() { return Instance(); }
  static T& Instance() {
    if (T* registered = TryGet()) return *registered;
    T* manager = World::Current().Find<T>();
    if (!manager) manager = MakeHome(TypeName<T>())->template GetOrAdd<T>();
    Registered() = manager;
    return *manager;
  }

  // These look without making one.
  static T* TryGet() { return Registered(); }
  static bool IsCreated() { return TryGet(); }
  static bool GetInstance(T*& instance) { return (instance = TryGet()); }

 protected:
  void OnCreate() override {
    Settle(IsCreated());
    Registered() = static_cast<T*>(this);
  }

 private:
  struct Entry {
    Ref<T> manager;
  };
  static Ref<T>& Registered() { return Service<Entry>().manager; }
};

}  // namespace nimbra
