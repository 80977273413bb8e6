// Lessons with two books: what is seen and stored always belongs to the book in which the page
// lies.
#include <gmock/gmock.h>

#include "nimbra/games/judgement/SentenceJudgementModule.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "tests/nimbra/modules/reading/ReadingTest.h"

namespace nimbra {
namespace {

// Covers are pages 0 and 3.
class SecondBookTest : public ReadingTest {
 protected:
  SecondBookTest() {
    SetBook(5);
    PageData(3)["name"] = "cover page";
    for (const int page : {1, 2, 4, 5}) AddBookWord(page, "cat");
  }
  void Add(const std::string& module, const Texts& range = {}) {
    Json content{{"end_sentence", Lines({"end"})}};
    if (!range.empty()) content["available_pages_range"] = range;
    AddReading(module, content);
  }
};

class SecondBookModulesTest : public SecondBookTest,
                              public testing::WithParamInterface<std::string> {};

TEST_P(SecondBookModulesTest, ARangeInItIsReadBetweenItsOwnCovers) {
  Add(GetParam(), {"4", "5"});
  Reach();
  EXPECT_EQ(Seen(), "page3");
  EXPECT_THAT(View().Subtitle->LineText->GetText(), testing::HasSubstr("This is page 3."));
  Seat(ChildKind::Right);
  Texts seen;
  SecondsUntil([&] {
    if (View().BookPageImage->texture && (seen.empty() || seen.back() != Seen()))
      seen.push_back(Seen());
    return Heard().size() > 0 && Heard().back() == "end";
  });
  EXPECT_THAT(seen, testing::ElementsAre("page3", "page4", "page5", "page3"));
}

INSTANTIATE_TEST_SUITE_P(Modules, SecondBookModulesTest,
                         testing::Values("ListenStoryModule", "EchoReadingModule",
                                         "EchoReading_Review", "ReadAloneModule",
                                         "ReadTogetherModule", "PicBookVocabModule"));

TEST_F(SecondBookTest, ItsFiguresStandOnItsPagesAndAPageWithoutAnyIsItsOwnPicture) {
  SetBook(7);
  PageData(4)["name"] = "cover page";
  AnimateBook(0);
  AnimateBook(4);
  for (const char* module : {"ListenStoryModule", "EchoReadingModule"}) {
    SCOPED_TRACE(module);
    Config()["lessons"] = Json::array();
    Add(module);
    std::map<std::string, std::string> seen;
    Reach();
    for (int page = 1; page <= 7; ++page) {
      const std::string name = Format("page{0}", page);
      AwaitClip(name);
      seen[name] = Seen();
    }
    EXPECT_THAT(seen, testing::ElementsAre(
                          testing::Pair("page1", "book0-1"), testing::Pair("page2", "book0-2"),
                          testing::Pair("page3", "page3"), testing::Pair("page4", "page4"),
                          testing::Pair("page5", "book4-1"), testing::Pair("page6", "book4-2"),
                          testing::Pair("page7", "page7")));
    EXPECT_EQ(PlayLesson(), "0");
  }
}

TEST_F(SecondBookTest, ItsCoverIsNeitherASentenceNorAQuestionUnlessARangeNamesIt) {
  lesson["type"] = "reading";
  AddGame("SentenceJudgementModule");
  for (const auto& question : Reach<SentenceJudgementModule>().Questions()) {
    EXPECT_NE(question.picture, 3);
    EXPECT_NE(question.line, 3);
  }
  FinishWith(ChildKind::Right);

  for (const auto& [range, pages] :
       {std::pair{Texts(), Ints{1, 2, 4}}, {Texts{"2", "3", "4"}, Ints{3, 4, 5}}}) {
    Config()["lessons"] = Json::array();
    const size_t before = PageStarts().size();
    AddGame("SentenceGameModule", {{"available_pages_range", range}});
    FinishWith(ChildKind::Right);
    const Ints starts = PageStarts();
    EXPECT_EQ(Ints(starts.begin() + before, starts.end()), pages);
  }
}

}  // namespace
}  // namespace nimbra
