#include <cstdio>
#include <fstream>
#include <stdexcept>

#include "tools/MakeRule.h"
#include "tools/skeleton/Files.h"

namespace {

void Write(const std::string& file, const std::string& bytes) {
  if (!(std::ofstream(file, std::ios::binary) << bytes << std::flush)) {
    throw std::runtime_error("can't write " + file);
  }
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

    if (count == 4) Write(arguments[3], tools::MakeRule(to + ".json", poses.sources));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "error: %s\n", error.what());
    return 1;
  }
}
