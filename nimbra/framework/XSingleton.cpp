/*
 * Finds or makes the object for a manager that is not on the stage yet, and completes each
 * manager's setup.
 */
#include "nimbra/framework/XSingleton.h"

#include "engine/screen/Screen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"

namespace nimbra {

SceneObject* SingletonBase::MakeHome(const std::string& name) {
  const std::string screen = "Managers/" + name;
  // Without a usable screen the manager gets a bare object of that name.
  SceneObject* home = ScreenExists(screen) ? Instantiate(screen) : nullptr;
  PrintProgress(Severity::Warning, "Create Instance:{0}", name);
  return home ? home : SceneObject::Make(name);
}

void SingletonBase::Settle(bool isSecond) {
  if (isSecond) PrintWarnning(TypeName(typeid(*this)) + " Instance only can create once!");
  if (NotDestroy) object->persistent = true;
}

}  // namespace nimbra
