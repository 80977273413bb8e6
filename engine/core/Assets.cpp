/*
 * Looks up built-in resources by path, with defined entries taking precedence over the files in
 * the stage's resources folder.
 */
#include "engine/core/Assets.h"

#include "engine/core/Stage.h"
#include "engine/io/Files.h"

namespace engine {

std::optional<std::filesystem::path> Resources::Locate(const std::string& path) const {
  // A defined entry exists only as bytes, so it has no location, even when the folder holds a file
  // of the same path.
  if (defined_.contains(path)) return {};
  auto file = Below(Stage::Current().Options().resources, path);
  return file && FileExists(*file) ? file : std::nullopt;
}

std::optional<std::string> Resources::Read(const std::string& path) {
  if (const auto defined = defined_.find(path); defined != defined_.end()) return defined->second;
  const auto file = Below(Stage::Current().Options().resources, path);
  return file ? ReadFile(*file) : std::nullopt;
}

Resources& BuiltIn() { return Service<Resources>(); }

}  // namespace engine
