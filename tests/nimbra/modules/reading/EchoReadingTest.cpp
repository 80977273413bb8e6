/*
 * Plays the reading modules in which a page is read out, the child repeats it and the take is
 * scored. The scores list feeds one value to each take in order; once it is used up, takes come
 * out good enough for three stars. A weak or silent take usually leads to another reading, and the
 * page's best take is sent to VideoGenerate. Modules with Review_L0 in their name first offer a
 * shelf of books, whose titles the tests click directly. Heard, Repetitions, Stars and Paths then
 * show the course that was taken.
 */
#include "engine/io/Preferences.h"
#include "nimbra/framework/Const.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/modules/reading/echo/BookSelectingItem.h"
#include "nimbra/modules/reading/echo/BookSelectingUI.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/nimbra/modules/reading/ReadingTest.h"

namespace nimbra {
namespace {

class EchoReadingTest : public ReadingTest {
 protected:
  // Three books. The second in the week comes first, and the pages of two are mixed.
  void SetShelf() {
    SetBook(7);
    // Letter i is the group of page i: a has pages 2, 3 and 6, b has 0 and 1, c has 4, 5 and 7. By
    // order_in_week the shelf runs a, b, c, so title 0 opens the book whose cover is page 2.
    const char* groups = "bbaaccac";
    for (int page = 0; page < 8; ++page) PageData(page)["group_id"] = std::string(1, groups[page]);
    for (const auto& [cover, order] : {std::pair{0, "2"}, {2, "1"}, {4, "3"}})
      PageData(cover).update({{"name", "cover page"}, {"order_in_week", order}});
  }
  BookSelectingUI& AwaitShelf() {
    BookSelectingUI& shelf = *Reach().object->FindBelow<BookSelectingUI>();
    EXPECT_TRUE(PlayUntil([] { return desktop::OnOffer().size() == 3; }));
    return shelf;
  }
  static int StoredStars(int index) {
    return SaveLessonManager::S().UserReadingStar.GetData(LESSON_TYPE::Reading, index);
  }
};

TEST_F(EchoReadingTest, AWeakPageIsReadAgainSlowlyAndItsBestTakeBecomesTheVideo) {
  SetBook(5);
  PageData(2)["keywords"] = {"page"};
  AddReading("EchoReadingModule", {{"available_pages_range", {"2", "3", "4"}}});
  // Page 2 keeps its first take, 0.3 over 0.2, and one star. On page 3 the first silence is not
  // counted, the second brings the slow reading, and 0.5 gives two stars. Page 4 gets three for
  // 0.6.
  scores = {0.3f, 0.2f, /**/ kSilence, kSilence, 0.5f, /**/ 0.6f};
  StartKnownLesson();
  AwaitClip("page3");
  EXPECT_EQ(Seen(), "page3 2/3");
  // Three stars for each of the book's five pages, although the range names only three of them.
  EXPECT_EQ(Running()->TotalStar, 15);
  EXPECT_EQ(StoredStars(2), 1);
  AwaitClip("page4");
  EXPECT_EQ(StoredStars(3), 2);
  EXPECT_EQ(SaveLessonManager::S().UserBestTurn.GetData(LESSON_TYPE::Reading, 1), 0);
  PlayLesson();

  EXPECT_EQ(Heard(), (Texts{"page2", "again", "page2-slow", "page3", "again", "page3", "again",
                            "page3-slow", "page4"}));
  EXPECT_EQ(Stars(), (Ints{1, 2, 3}));
  EXPECT_EQ(PageStarts(), (Ints{1, 2, 3, 4, 5, 6}));
  EXPECT_EQ(Repetitions(), (Texts{"0/0", "0/1", "0/0", "0/0", "0/1", "0/0"}));
  EXPECT_EQ(Paths("Eval", 1)[1], "EchoReadingModule/Page_2_review_1/EchoReading_2.wav");
  EXPECT_EQ(host.Heard("Eval")[0].Text(3), R"(["page"])");
  EXPECT_EQ(Paths("VideoGenerate", 0),
            (Texts{"EchoReadingModule/Page_2_review_0/", "EchoReadingModule/Page_3_review_1/",
                   "EchoReadingModule/Page_4_review_0/"}));
}

TEST_F(EchoReadingTest, GoingBackInTheMiddleOfATurnShowsThePageThatIsRead) {
  SetBook(4);
  AddReading("EchoReadingModule");
  scores = {0.9f, 0.9f, 0.35f, 0.1f};
  StartKnownLesson();
  AwaitClip("page1");
  EXPECT_FALSE(Running()->object->Find("PrevPage")->IsShown());
  AwaitClip("again");  // page 3 has failed once
  Tap("PrevPage");
  ASSERT_TRUE(PlayUntil([] { return Running()->object->Find("Sweep")->IsShown(); }));
  // Tapped again while the first change of page is still sweeping: both steps count, from page 3
  // back to page 1.
  Tap("PrevPage");

  // The failed try on page 3 carries over, so page 1 is read slowly. Its take scores 0.1 and is
  // the one sent, not the better 0.35 made on page 3.
  AwaitClip("page1-slow");
  EXPECT_EQ(Seen(), "page1 1/4");
  EXPECT_EQ(Running()->object->FindAllBelow<PageView>(Among::Shown).size(), 1);
  AwaitClip("page2");
  EXPECT_EQ(Paths("VideoGenerate", 0).back(), "EchoReadingModule/Page_1_review_1/");
  EXPECT_FLOAT_EQ(std::get<float>(host.Heard("VideoGenerate").back().arguments[4]), 0.1f);

  AwaitClip("page4");
  EXPECT_TRUE(Running()->object->Find("PrevPage")->IsShown());
  Play(1.7);
  EXPECT_FALSE(Running()->object->Find("PrevPage")->IsShown());
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Stars(), (Ints{3, 3, 1, 3, 3, 3}));
}

TEST_F(EchoReadingTest, ATakeOfAPageThatWasLeftUnfinishedIsNoVideoOfTheNext) {
  SetBook(4);
  AddReading("EchoReadingModule", {{"available_pages_range", {"1", "3", "4"}}});
  // Page 2's take of 0.3 beats page 3's 0.1, yet it must not be sent as page 3's video. The try it
  // used up still counts: page 3's take is review_1.
  scores = {0.9f, /* back on page 2, which the range leaves out: */ 0.3f, /* page 3: */ 0.1f};
  StartKnownLesson();
  AwaitClip("page3");
  Tap("PrevPage");
  AwaitClip("page2");
  AwaitClip("page4");
  EXPECT_EQ(Paths("VideoGenerate", 0),
            (Texts{"EchoReadingModule/Page_1_review_0/", "EchoReadingModule/Page_3_review_1/"}));
}

TEST_F(EchoReadingTest, AfterAWeakTryAControlLetsTheChildChooseToReadAgainOrGoOn) {
  SetBook(3);
  AddReading("EchoReadingModule", {{"feedback_asking_again", Lines({"ask"})}});
  scores = {0.1f, 0.9f, 0.1f, /* the next page begins afresh: */ 0.1f, 0.9f};
  std::string answer;
  // The handler holds answer by reference, so the word set in the loop is what the next question
  // gets.
  host.On("DecodeBias", [&](const HostCall&) {
    host.Send("DidStartRecording");
    host.Send("DidStopRecording");
    host.Send("AsrReturn", WriteJson({{"answer", answer}, {"status", 0}}));
  });
  Reach();
  AwaitClip("page1");
  Running()->Perform("AskReadingAgain");  // nothing has been tried yet
  // With yes, page 1 is read slowly and earns three stars; with no, page 2 ends without any,
  // though its failed take still becomes a video.
  for (const char* word : {"yes", "no"}) {
    answer = word;
    AwaitClip("again");
    Running()->Perform("AskReadingAgain");
    if (answer == "yes") AwaitClip("page2");
  }
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Heard(), (Texts{"page1", "again", "ask", "again", "page1-slow", "page2", "again", "ask",
                            "page3", "again", "page3-slow"}));
  EXPECT_EQ(Stars(), (Ints{3, 0, 3}));
  EXPECT_EQ(Paths("VideoGenerate", 0).at(1), "EchoReadingModule/Page_2_review_0/");
}

TEST_F(EchoReadingTest, ATryThatFailedWhileTheChildWasAwayIsNotCounted) {
  SetBook(1);
  AddReading("EchoReadingModule");
  scores = {kSilence, 0.1f, 0.1f, 0.1f};
  StartLesson();
  for (const int takes : {1, 2}) {
    ASSERT_TRUE(PlayUntil([&] { return host.Count("Eval") == takes; }));
    // The child leaves just after a take is handed in, so the silence and the first 0.1 are both
    // spent without a count. The third take is the first to count, and the fourth is its repeat,
    // 0/1.
    Frames();
    GoAway();
    ASSERT_TRUE(PlayUntil([] { return Running()->IsInPause; }));
    ComeBack();
  }
  PlayLesson();
  EXPECT_EQ(Heard(), (Texts{"page1", "rule", "page1", "rule", "page1", "again", "page1-slow"}));
  EXPECT_EQ(Repetitions(), (Texts{"0/0", "0/0", "0/0", "0/1"}));
  EXPECT_EQ(Stars(), Ints{1});
}

TEST_F(EchoReadingTest, TwoTurnsShareOneBestTakeAndTheBookCanBeReadAgain) {
  SetBook(2);
  AddReading("EchoReadingModule_L1", {{"available_pages_range", {"2"}}});
  scores = {kSilence, 0.1f, 0.7f, /**/ kSilence, 0.5f};
  // Two pages, two turns, three stars each: 2 * 2 * 3 = 12.
  EXPECT_EQ(Reach().TotalStar, 12);
  AwaitClip("page2-slow");
  const Vec3 place = View().object->Position();
  ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
  EXPECT_EQ(Heard(),
            (Texts{"page2-slow", "page2-slow", "again", "page2-slow", "page2", "again", "page2"}));
  // The turn stands before the slash, the counted repeat after it. The review number in the paths
  // runs on across both turns, so 1/1 is review_3, while the best take, 0.7, is review_1 from the
  // first turn.
  EXPECT_EQ(Repetitions(), (Texts{"0/0", "0/0", "0/1", "1/0", "1/1"}));
  EXPECT_EQ(Paths("Eval", 1).back(), "EchoReadingModule_L1/Page_2_review_3/EchoReading_2.wav");
  EXPECT_EQ(Paths("VideoGenerate", 0), Texts(3, "EchoReadingModule_L1/Page_2_review_1/"));

  Play(1);
  Tap("Buttons/Yes");
  AwaitClip("page2-slow");
  EXPECT_EQ(Seen(), "page2") << "the book is open, although that page was the last one shown";
  EXPECT_NEAR(View().object->Position().x, place.x, 0.01);
  // Four weak takes, two for each turn, earn one star a turn, while the two stars stored for the
  // page stay.
  scores = {0.1f, 0.1f, 0.1f, 0.1f};
  ASSERT_TRUE(PlayUntil([&] { return scores.empty(); }));
  EXPECT_EQ(StoredStars(2), 2) << "nobody loses stars by reading a page once more";
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Stars(), (Ints{3, 2, 1, 1}));
}

TEST_F(EchoReadingTest, TheSecondBookHasItsOwnNumbersAndAnimationAndAPageGetsThreeTries) {
  SetBook(4);
  PageData(2)["name"] = "cover page";
  AnimateBook(0);
  AddReading("EchoReading_Review", {{"second_book_notice", Lines({"notice"}, 6)}});
  // Three weak takes use up page 1's tries and leave it one star; the pages of the second book get
  // three each.
  scores = {0.1f, 0.1f, 0.1f};
  StartKnownLesson();
  AwaitClip("page1");
  EXPECT_EQ(Seen(), "book0-1 1/4");
  EXPECT_EQ(Acting(), "1-alive") << "its figures live while it is read";
  const Vec3 place = View().object->Position();
  ASSERT_TRUE(PlayUntil([&] { return !Stars().empty(); }));
  EXPECT_EQ(Acting(), "1");
  EXPECT_NEAR(AwaitClip("notice"), 4.5, 0.15) << "the page's animation plays to its end";
  EXPECT_GE(Logged("PlaySound url"), 1);

  // The notice lasts 6 seconds, and page 3 waits for its end. That book is not animated, so
  // Figures is empty, and the page number starts at 1 again.
  EXPECT_GT(AwaitClip("page3"), 6);
  EXPECT_EQ(Seen(), "page3 1/4");
  EXPECT_EQ(View().Figures->ChildCount(), 0);
  EXPECT_NEAR(View().object->Position().x, place.x, 0.01);
  PlayLesson();
  EXPECT_EQ(Repetitions(), (Texts{"0/1", "0/2", "0/0", "0/0", "0/0"}));
  EXPECT_EQ(Stars(), (Ints{1, 3, 3}));
}

TEST_F(EchoReadingTest, ARangeMayBeginAtTheSecondCover) {
  SetBook(3);
  PageData(2)["name"] = "cover page";
  AnimateBook(0);
  AnimateBook(2);
  AddReading("EchoReading_Review", {{"available_pages_range", {"2", "3"}}});
  StartKnownLesson();
  AwaitClip("page3");
  EXPECT_EQ(Seen(), "book2-1");
  EXPECT_EQ(PlayLesson(), "0");
  // The cover at page 2 opens the second book but is no page to repeat, so page 3 alone earns
  // stars.
  EXPECT_EQ(Stars(), Ints{3});
}

TEST_F(EchoReadingTest, TheChosenBookIsReadByItsOwnListAndNotChosenAgain) {
  SetShelf();
  AddReading("EchoReading_Review_L0", {{"available_pages_range", {"6"}}});
  host.On("DecodeBias",
          [this](const HostCall&) { host.Send("AsrReturn", R"({"answer": "yes", "status": 0})"); });
  scores = {0.5f};
  // Title 0 holds pages 3 and 6 besides its cover. The range leaves the child only page 6, so 0.5
  // gives a single entry of two stars, while TotalStar counts both pages: 2 * 3 = 6.
  AwaitShelf().OnTitleClick(0);
  AwaitClip("page6");
  EXPECT_EQ(Seen(), "page6");
  EXPECT_EQ(Running()->TotalStar, 6);

  BookSelectingUI& shelf = AwaitShelf();
  Shot("shelf");
  EXPECT_TRUE(PlayUntil([] { return AudioManager::S().ZibboVoice().IsPlaying(); }, 2))
      << "nobody else says that it may choose again";
  EXPECT_EQ(Heard(), (Texts{"page3", "page6"}));
  EXPECT_EQ(Stars(), Ints{2}) << "she has read page 3 alone";
  EXPECT_EQ(StoredStars(6), 2) << "by its place in the lesson, where a review looks for it";
  shelf.OnTitleClick(0);
  Play(5);
  Prefs().SetInt(Const::READ_WHOLE_BOOK_PLAYERPRF_STR, 1);
  shelf.OnTitleClick(2);
  AwaitShelf().OnTitleClick(1);

  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Heard(), (Texts{"page3", "page6", "page5", "page7", "page1"}));
  EXPECT_EQ(Stars(), (Ints{2, 3, 3, 3}));
  EXPECT_EQ(host.Count("DecodeBias"), 2) << "after the last book it asks with buttons";
}

TEST_F(EchoReadingTest, APageOfAChosenBookWithoutASlowReadingIsReadAsUsualAfterAFailure) {
  SetShelf();
  for (const char* key : {"slow_json", "slow_sound"}) PageData(6).erase(key);
  AddReading("EchoReading_Review_L0", {{"available_pages_range", {"6"}}});
  scores = {0.1f, 0.9f};
  AwaitShelf().OnTitleClick(0);
  AwaitClip("again");
  AwaitClip("page6");
  EXPECT_EQ(Heard(), (Texts{"page3", "page6", "again", "page6"}));
}

TEST_F(EchoReadingTest, TheSnailGoesAsFarAsWordsHavePassedAndArrivesWithTheReading) {
  SetBook(1);
  AddReading("EchoReadingModule_L1", {{"feedback_neutral", Lines({"good"})}});
  // Keeps the host from scoring by itself, so that hear can send partial and final results.
  answers = false;
  Reach();
  ASSERT_TRUE(PlayUntil([this] { return host.Count("Eval") == 1; }));
  const SceneObject& snail = Part("Snail");
  const auto crossed = [&] {
    const Rect track = snail.Parent()->LocalRect();
    return (snail.LocalPosition().x - track.min.x) / track.Size().x;
  };
  const auto hear = [&](int finished, const std::string& details) {
    host.Send("EvalReturn",
              WriteJson({{"finished", finished}, {"all", 0.5}, {"details", details}}));
    Play(0.9);
  };
  hear(0, "this:0.5,is:0.5,page:0");
  // The first two words with their spaces are 8 of the 15 characters in the page's line; the word
  // page scored 0 and has not passed. The next result lets the second word fall to 0.1, and the
  // snail stays. A finished one takes it to the end whatever page scored.
  EXPECT_NEAR(crossed(), 8 / 15.0, 0.02);
  hear(0, "this:0.5,is:0.1,page:0");
  EXPECT_NEAR(crossed(), 8 / 15.0, 0.02) << "it never turns back";
  hear(1, "this:0.5,is:0.5,page:0.1");
  EXPECT_FLOAT_EQ(crossed(), 1);
}

TEST_F(EchoReadingTest, TheStallComesBackThoughAFrameIsLateWhileItLeaves) {
  SetShelf();
  AddReading("EchoReading_Review_L0");
  host.On("DecodeBias",
          [this](const HostCall&) { host.Send("AsrReturn", R"({"answer": "yes", "status": 0})"); });
  BookSelectingUI& shelf = AwaitShelf();
  const Vec3 place = shelf.object->Position();
  shelf.OnTitleClick(0);
  Frames(35);  // its book sets out in the next one
  stage->Frame(0.1);
  AwaitClip("page3");
  EXPECT_EQ(AwaitShelf().object->Position(), place);
}

TEST_F(EchoReadingTest, OnAFullShelfNoCoverHidesItsNeighbour) {
  SetBook(4);
  for (int page = 0; page < 5; ++page) {
    const std::string order = std::to_string(page);
    PageData(page).update({{"name", "cover page"}, {"order_in_week", order}, {"group_id", order}});
  }
  AddReading("EchoReading_Review_L0");
  SceneObject& module = *Reach().object;
  ASSERT_TRUE(PlayUntil([] { return desktop::OnOffer().size() == 5; }));
  Shot("full-shelf");

  const auto books = module.FindAllBelow<BookSelectingItem>();
  // World x of a cover's right edge for side 1, of its left edge for -1, measured from its middle.
  const auto edge = [&](int book, float side) {
    const SceneObject& cover = *books.at(book)->BookCoverGO;
    return cover.ToWorld({side * cover.Size().x / 2, 0, 0}).x;
  };
  EXPECT_LT(edge(0, 1), edge(1, -1));
}

TEST_F(EchoReadingTest, TooFewBooksOrPagesEndAModule) {
  // SetBook(0) leaves a cover without pages, and the second pass takes away even that. Both end
  // with -4, and the Eval count shows that no module asked the child to read.
  SetBook(0);
  for (const char* module : {"EchoReading_Review_L0", "EchoReadingModule", "EchoReadingModule_L1",
                             "EchoReading_Review", "ListenStoryModule", "ReadAloneModule",
                             "ReadTogetherModule", "ReviewReadingModule", "VoiceActingModule"})
    AddReading(module);
  for (const bool hasCover : {true, false}) {
    if (!hasCover) Config().erase("book_pages");
    EXPECT_EQ(PlayLesson(), "-4");
  }
  EXPECT_EQ(Logged("book number is less than 3 - :0"), 2);
  EXPECT_EQ(host.Count("Eval"), 0);
}

}  // namespace
}  // namespace nimbra
