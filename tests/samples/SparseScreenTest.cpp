// Screens of somebody else's, which lack what a game can do without.
#include <regex>

#include "desktop/host/CourseCatalogue.h"
#include "desktop/host/SampleServer.h"
#include "engine/core/Assets.h"
#include "engine/io/Files.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

struct SparseScreen {
  const char* module;
  const char* screen;  // below "resources/"
  std::vector<std::string> lacks;
};

const SparseScreen kScreens[] = {
    {"BookFeedbackModule", "LessonModule/BookFeedbackModule", {"Friend", "Confetti", "Others"}},
    {"BubbleTouchGameModule", "LessonModule/BubbleTouchGameModule", {"School", "StarCounter"}},
    {"FillWordGameModule", "LessonModule/FillWordGameModule", {"Friend", "Artists", "BgSprites"}},
    {"FlipCardGameModule", "LessonModule/FlipCardGameModule", {"LessonText"}},
    {"PhotoAlbumGameModule", "LessonModule/PhotoAlbumGameModule", {"Desk", "Stickers"}},
    {"QuestionAnswer", "LessonModule/QuestionAnswer", {"Friend"}},
    {"SelectCorrectFirstLetterModule",
     "LessonModule/SelectCorrectFirstLetterModule",
     {"Wall", "Photos"}},
    {"TrainGameLessonModule_L1", "Props/Railway/Railway", {"Suns", "Crowd"}},
    {"VocabReviewReadingModule", "LessonModule/VocabReviewReadingModule", {"Radio", "Parrot"}},
    {"ZibboGetBigerGameModule", "LessonModule/ZibboGetBigerGameModule", {"EffectZibo", "Mark"}},
    {"ZibboRun_Reading", "LessonModule/ZibboRun_Reading", {"floodText", "Effect_win", "Tears"}},
};

class SparseScreenTest : public LessonTest, public testing::WithParamInterface<SparseScreen> {
 protected:
  void DefineSparsely() {
    const std::string path = std::string(GetParam().screen) + ".xml";
    std::string text = ReadFile(Stage::Current().Options().resources / path).value();
    for (const std::string& field : GetParam().lacks) {
      const std::string without =
          std::regex_replace(text, std::regex("\\s" + field + "=\"[^\"]*\""), "");
      EXPECT_NE(without, text) << field;
      text = without;
    }
    BuiltIn().Define(path, text);
  }
};

TEST_P(SparseScreenTest, ItIsPlayedToItsEndByAChildWhoIsRightAndOneWhoErrs) {
  const std::string path = desktop::CourseCatalogue::PathOfOnly(GetParam().module);
  for (const ChildKind kind : {ChildKind::Right, ChildKind::Wrong}) {
    Restart(DefaultOptions());
    host.calls.clear();
    DefineSparsely();
    EXPECT_EQ(PlayCourse(desktop::SampleServer::Address(path) + ",1;0", kind), "0");
    EXPECT_EQ(Logged("Exception"), 0);
    EXPECT_EQ(Logged("is passed over"), 0);
  }
}

INSTANTIATE_TEST_SUITE_P(Modules, SparseScreenTest, testing::ValuesIn(kScreens),
                         [](const auto& screen) { return std::string(screen.param.module); });

}  // namespace
}  // namespace nimbra
