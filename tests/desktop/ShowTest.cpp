/*
 * Runs the installed `nimbra-show` and checks the pictures it takes, or the reason it prints when
 * it takes none.
 */
#include <gmock/gmock.h>

#include <cstdlib>

#include "engine/draw/PictureFile.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "tests/stage/engine/StageTest.h"

namespace desktop {
namespace {

using namespace engine;

class ShowTest : public testing::Test {
 protected:
  // The picture that `nimbra-show` takes; nothing when it fails. `said` is what it printed.
  std::optional<Pixels> Shot(const std::string& arguments) {
    // `arguments` come after the default size and picture file, so a test can give these options
    // again with its own values.
    const int status = std::system(
        Format("cd '{0}' && '{1}' --size 160x120 --shot shot.png {2} >out 2>&1",
               folder.Path().string(), (InstallFolder() / "bin/nimbra-show").string(), arguments)
            .c_str());
    said = ReadFile(folder.Path() / "out").value();
    if (status != 0) return {};
    return DecodePicture(ReadFile(folder.Path() / "shot.png").value()).value();
  }

  TemporaryFolder folder;
  std::string said;
};

TEST_F(ShowTest, DrawsAScreenAtTheSizeAndMomentAndWithTheObjectsAskedFor) {
  const Pixels early = Shot("Particles/Confetti --at 0.3").value();
  EXPECT_EQ(said, "");
  EXPECT_EQ(early.size, glm::ivec2(160, 120));

  // The picture without the confetti is the measure: at 0.3 the other one must differ from it, at
  // 20 it must be equal.
  const Pixels empty = Shot("Particles/Confetti --at 0.3 --hide Confetti").value();
  EXPECT_TRUE(early.data != empty.data);
  EXPECT_TRUE(Shot("Particles/Confetti --at 20").value().data == empty.data) << "all have fallen";
}

TEST_F(ShowTest, FailsAndSaysWhy) {
  // In the last case `out` is the file that takes the program's output, so no picture can be put
  // below it.
  const std::pair<const char*, const char*> cases[] = {
      {"", "usage:"},
      {"UI/Kit --size 0x9", "usage:"},
      {"UI/Kit --at", "usage:"},
      {"UI/Nowhere", "there is no screen UI/Nowhere"},
      {"UI/Kit --show Nobody", "There is no object Nobody"},
      {"UI/Kit --shot out/below.png", "Can't write the picture"}};
  for (const auto& [arguments, reason] : cases) {
    EXPECT_FALSE(Shot(arguments)) << arguments;
    EXPECT_THAT(said, testing::HasSubstr(reason));
  }
}

}  // namespace
}  // namespace desktop
