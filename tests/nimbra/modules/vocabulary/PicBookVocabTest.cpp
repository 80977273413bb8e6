#include <gmock/gmock.h>

#include "engine/draw/PictureFile.h"
#include "engine/draw/Texture.h"
#include "engine/ui/Hand.h"
#include "nimbra/modules/vocabulary/picturebook/PointerCoordinateAdd.h"
#include "tests/nimbra/modules/vocabulary/VocabularyTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

class PicBookVocabTest : public VocabularyTest {
 protected:
  PicBookVocabTest() {
    SetPageCount(5);
    AddBookWord(1, "sun", "200,200");
    AddBookWord(3, "bad", "here");
    AddBookWord(3, "tree");
    AddBookWord(3, "bird");
    AddBookWord(4, "moon");
    AddBookWord(5, "star");
  }

  void Add(const std::string& name, Json content = Json::object()) {
    content.update({{"command_sentence", Lines({"command"})},
                    {"feedback_command", Lines({"again"})},
                    {"feedback_mute", Lines({"louder"})}});
    AddTalking(name, content);
  }

  // At those shares of the page. True if the card opens.
  bool TapPage(float x, float y) {
    const auto area = Running()->object->FindBelow<PointerCoordinateAdd>();
    SceneObject* place = area->object->Find("WordCard");
    place->SetLocalPosition(area->GetPosInPage(x, y));
    Service<Hand>().Tap(ScreenCenter(*place));
    Play(0.5);
    return place->IsShown();
  }
};

TEST_F(PicBookVocabTest, TeachesTheFirstWordOfEachPageInItsRange) {
  Add("PicBookVocabModule", {{"available_pages_range", {"5", "3"}}});
  Score({"-11", "-11", "0.1", "0.4"});
  Reach();
  AwaitClip("command");
  EXPECT_NEAR(AwaitClip("word-tree"), 1 + 5, 0.2);
  ASSERT_EQ(PlayLesson(), "0");

  EXPECT_THAT(Transcript(),
              testing::MatchesRegex("start command word-tree louder word-tree (oops )?again "
                                    "word-tree (oops )?word-star good end"));
  EXPECT_THAT(Stars(), ElementsAre(1, 2));
  const HostCall take = host.Heard("Eval").at(0);
  EXPECT_EQ(take.Text(0), "tree");
  EXPECT_THAT(take.Text(1), testing::ContainsRegex("PicBookVocabModule/Page_3/.*_EchoReading_3"));
  std::vector<int> pages;
  for (const Json& report : Reports(E_DATA_TYPE::PageStart)) pages.push_back(report["Page"]);
  EXPECT_THAT(pages, ElementsAre(2, 3, 4, 5, 6));
}

TEST_F(PicBookVocabTest, TheFirstLevelTakesTapsOnTheMaskOrNearTheFingerAndOnlyListens) {
  Pixels rightHalf = Texture({8, 8}, kWhite).Read();
  for (int i = 0; i < 64; ++i) rightHalf.data[i].a = i % 8 < 4 ? 0 : 255;
  PageData(1)["word_cover_pic"] = Publish("pictures/mask.png", EncodePng(rightHalf));
  Add("PicBookVocabModule_L0");
  Reach();
  AwaitClip("command");
  Play(1.2);
  EXPECT_FALSE(TapPage(0.3f, 0.8f));
  EXPECT_TRUE(TapPage(0.9f, 0.8f));

  Play(2.5);  // the next page has no mask
  EXPECT_FALSE(TapPage(0.9f, 0.8f));
  EXPECT_TRUE(TapPage(0.6f, 0.5f));
  ASSERT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Transcript(), EndsWith("word-sun word-tree word-moon word-star end"));
  EXPECT_EQ(host.Count("Eval") + Stars().size(), 0u);
}

}  // namespace
}  // namespace nimbra
