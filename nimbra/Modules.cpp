// Every module that a lesson may name, with what the lesson must know about it.
#include "nimbra/Components.h"
#include "nimbra/lesson/ModuleRegistry.h"

namespace nimbra {

void AddModules([[maybe_unused]] ModuleRegistry& modules) {}

}  // namespace nimbra
