#include <cstdio>
#include <fstream>
#include <stdexcept>

#include "tools/skeleton/Files.h"

namespace {

void Write(const std::string& file, const std::string& bytes) {
  if (!(std::ofstream(file, std::ios::binary) << bytes << std::flush)) {
    throw std::runtime_error("can't write " + file);
  }
}

// As make reads it.
std::string Escaped(const std::filesystem::path& path) {
  std::string text;
  for (char c : path.string()) text += c == ' ' ? "\\ " : std::string(1, c);
  return text;
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3 && count != 4) {
    std::fputs("usage: nimbra-skeleton FROM.poses TO [DEPFILE]\n", stderr);
    return 2;
  }
  try {
    const std::string to = arguments[2];
    const auto poses = skeleton::Poses::Read(arguments[1]);
    const auto page = PackPage(*poses.drawing, std::filesystem::path(to + ".png").filename());
    Write(to + ".json", WriteJson(poses));
    Write(to + ".atlas", page.atlas);
    Write(to + ".png", page.png);

    std::string rule = Escaped(to + ".json") + ':';
    for (const auto& source : poses.sources) rule += ' ' + Escaped(source);
    if (count == 4) Write(arguments[3], rule + '\n');
  } catch (const std::exception& error) {
    std::fprintf(stderr, "error: %s\n", error.what());
    return 1;
  }
}
