#pragma once

#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string_view>

namespace tools {

// Throws when it can't, so that the build stops.
inline void WriteFile(const std::filesystem::path& file, std::string_view bytes) {
  if (!(std::ofstream(file, std::ios::binary) << bytes << std::flush)) {
    throw std::runtime_error("can't write " + file.string());
  }
}

}  // namespace tools
