#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>

#include "desktop/players/Child.h"
#include "engine/core/Math.h"

namespace desktop {

// What the program was asked to do.
struct CommandLine {
  // Throws one clear line for a wrong option or a missing file.
  static CommandLine Read(std::span<char* const> arguments);
  static std::string Help();

  bool help = false;
  std::string startRecord;
  std::string name;          // of the module or the place that was asked for
  void (*open)() = nullptr;  // a place that no type of course leads to
  std::optional<std::string> userRecord;
  std::filesystem::path replies;
  std::filesystem::path data;  // empty: what the run leaves is forgotten
  std::filesystem::path cache;
  bool headless = false;
  bool unseen = false;             // headless because there is no display
  std::optional<double> limit;     // seconds of course time
  std::optional<ChildKind> child;  // none: a person plays
  uint64_t seed = 1;
  std::filesystem::path shots;
  std::optional<double> every;
  glm::ivec2 size{1280, 720};
  std::filesystem::path trace;
  std::optional<std::string> camera;
  std::optional<int> serve;  // on that port, and play nothing
  bool verbose = false;
};

}  // namespace desktop
