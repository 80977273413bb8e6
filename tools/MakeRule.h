#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace tools {

// The text of a depfile, which tells the build from which sources a tool has made `target`.
inline std::string MakeRule(const std::filesystem::path& target,
                            const std::vector<std::filesystem::path>& sources) {
  const auto escaped = [](const std::filesystem::path& path) {
    std::string text;
    for (char c : path.string()) text += c == ' ' ? "\\ " : std::string(1, c);
    return text;
  };
  std::string rule = escaped(target) + ':';
  for (const auto& source : sources) rule += ' ' + escaped(source);
  return rule + '\n';
}

}  // namespace tools
