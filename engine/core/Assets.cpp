#include "engine/core/Assets.h"

#include <algorithm>
#include <fstream>

#include "engine/core/Stage.h"

namespace engine {

std::optional<std::filesystem::path> Resources::Locate(const std::string& path) const {
  if (defined_.contains(path)) return {};
  const std::filesystem::path relative(path);
  if (relative.is_absolute() || std::count(relative.begin(), relative.end(), "..")) return {};
  std::filesystem::path file = Stage::Current().Options().resources / relative;
  std::error_code ignored;
  if (!std::filesystem::is_regular_file(file, ignored)) return {};
  return file;
}

std::optional<std::string> Resources::Read(const std::string& path) {
  if (const auto defined = defined_.find(path); defined != defined_.end()) return defined->second;
  const auto file = Locate(path);
  if (!file) return {};
  std::ifstream stream(*file, std::ios::binary | std::ios::ate);
  std::string bytes(std::max<std::streamoff>(stream.tellg(), 0), '\0');
  bytes.resize(stream.seekg(0).read(bytes.data(), bytes.size()).gcount());
  return bytes;
}

Resources& BuiltIn() { return Service<Resources>(); }

}  // namespace engine
