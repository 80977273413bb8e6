// What every course needs from the web service.
#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Asks for the bundle mapping and the skins, until each has come once, and for today's stars and
// the framing videos, all side by side. Ends when all have been answered.
Routine LoadAllData(bool isKestovo);

// Whether the mapping and the skins are there; if not, the log says which is missing.
bool CheckSharedData();

}  // namespace nimbra
