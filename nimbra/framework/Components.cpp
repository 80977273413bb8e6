/*
 * Registers the framework's components with the engine's type list, among them the curtain and the
 * UI manager.
 */
#include "nimbra/Components.h"

#include "nimbra/framework/Curtain.h"
#include "nimbra/framework/DoNotDestroyOnLoad_perName.h"
#include "nimbra/framework/UIManager.h"

namespace nimbra {

void AddFrameworkComponents(ComponentTypes& types) {
  types.Add<Curtain, DoNotDestroyOnLoad_perName, UIManager>();
}

}  // namespace nimbra
