#pragma once

#include <string_view>

namespace nimbra {

// Which picture the loading screen shows.
enum class LoadUIType { None, FreeTrial, Pay, UnZip };

inline std::string_view ToString(LoadUIType type) {
  constexpr std::string_view kNames[] = {"None", "FreeTrial", "Pay", "UnZip"};
  return kNames[static_cast<int>(type)];
}

}  // namespace nimbra
