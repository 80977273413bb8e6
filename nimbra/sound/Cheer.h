#pragma once

#include <string>

#include "engine/core/Random.h"

namespace nimbra {

// The name of one of the mascot's three happy calls.
inline std::string AnyCheer() {
  return "MonsterSound/LittleMonster_" + std::to_string(engine::RandomInt(1, 4));
}

}  // namespace nimbra
