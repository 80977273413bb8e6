/*
 * Keeps one object per name across scene loads: `OnCreate` looks for the name before `OnStart`
 * records it, so the first object does not find itself.
 */
#include "nimbra/framework/DoNotDestroyOnLoad_perName.h"

#include <set>

#include "engine/core/Stage.h"

namespace nimbra {
namespace {

struct Kept {
  std::set<std::string> names;
};

}  // namespace

void DoNotDestroyOnLoad_perName::OnCreate() {
  if (Service<Kept>().names.contains(object->name)) object->Destroy();
}

void DoNotDestroyOnLoad_perName::OnStart() {
  object->persistent = true;
  Service<Kept>().names.insert(object->name);
}

}  // namespace nimbra
