#include <cstdio>
#include <stdexcept>

#include "tools/MakeRule.h"
#include "tools/WriteFile.h"
#include "tools/skeleton/Files.h"

int main(int count, char** arguments) {
  if (count != 3 && count != 4) {
    std::fputs("usage: nimbra-skeleton FROM.poses TO [DEPFILE]\n", stderr);
    return 2;
  }
  try {
    const std::string to = arguments[2];
    const auto poses = skeleton::Poses::Read(arguments[1]);
    tools::WriteFile(to + ".json", WriteJson(poses));
    if (poses.like.empty()) {
      const auto page = PackPage(*poses.drawing, std::filesystem::path(to + ".png").filename());
      tools::WriteFile(to + ".atlas", page.atlas);
      tools::WriteFile(to + ".png", page.png);
    }

    if (count == 4) tools::WriteFile(arguments[3], tools::MakeRule(to + ".json", poses.sources));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "error: %s\n", error.what());
    return 1;
  }
}
