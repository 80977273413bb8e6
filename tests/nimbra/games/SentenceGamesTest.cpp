/*
 * Plays the games in which a page's sentence is rebuilt from its words, by tapping tiles in order
 * or by dragging pieces to their slots. A test sets the page texts, adds a module by name and
 * waits for moves to be on offer; then it taps or drags by itself, or seats a child who finishes
 * the lesson. Results are read from the clips heard, the reported drops, the stars, the stored
 * "WordGame" number and the positions of the pieces. The last test runs the deal's closing routine
 * alone, without a game around it.
 */
#include "engine/io/Preferences.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Input.h"
#include "nimbra/games/sentence/AroundWord.h"
#include "nimbra/games/sentence/CreatWord.h"
#include "nimbra/games/sentence/FillWord.h"
#include "nimbra/games/sentence/WordDeal.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "tests/nimbra/games/BookGameTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

class SentenceGamesTest : public BookGameTest {
 protected:
  SentenceGamesTest() { lesson["type"] = "reading"; }

  // The moves that are on offer, once there are any.
  std::vector<Answers::Move> AwaitMoves() {
    const GameModule& game = Reach<GameModule>();
    Answers answers;
    // The wait is what matters here, not its length: the lambda refills the answers until a move
    // turns up, and those same answers are returned.
    SecondsUntil([&] {
      game.ListAnswers(answers);
      return !answers.moves.empty();
    });
    return answers.moves;
  }
  // And their likenesses.
  static size_t LooseWords() {
    // A sentence of three words gives 3; when a hint adds a moving copy the count becomes 4, which
    // is what the hint tests wait for.
    return Running()->object->FindAllBelow<AroundWord>(Among::Shown).size();
  }
  template <class T>
  static std::vector<T*> Shown(const std::string& path) {
    return Part(path).FindAllBelow<T>(Among::Shown);
  }
};

// --- Tapping the words in order ---

TEST_F(SentenceGamesTest, TilesKeepTheirMarksAndSheSaysTheWordsThatThePageHasAndThenThePage) {
  SetPages({"Go,  Tom; go home."});
  // " Tom " matches the tile in spite of its spaces and wins over "tom", whose clip is "cat",
  // because the capital counts. "go" serves both "Go," and "go", and "home." has no entry, so
  // nothing is heard for it.
  PageData(1)["words"] = {
      {" Tom ", Lines({"name"})[0]}, {"tom", Lines({"cat"})[0]}, {"go", Lines({"go"})[0]}};
  Add("FillWordGameModule");
  Texts tiles;
  for (const Answers::Move& move : AwaitMoves())
    tiles.push_back(move.object->Get<FillWord>()->ContentWord);
  EXPECT_THAT(tiles, ElementsAre("Go,", "Tom", "go", "home."));
  const std::vector<FillWord*> bank = Shown<FillWord>("Rows/Bank");
  ASSERT_THAT(bank, SizeIs(4));
  for (int place = 0; place < 4; ++place) {
    // As they are read: by rows, from the left.
    const auto isBeforeIt = [at = bank[place]->object->LocalPosition()](const FillWord* other) {
      // The y axis points up, so a negative y means that the other tile lies in a higher row and
      // is read first. Within one row, where heights differ by at most 1, the tile further left
      // comes first.
      const Vec3 way = at - other->object->LocalPosition();
      return std::abs(way.y) > 1 ? way.y < 0 : way.x > 0;
    };
    // The count of tiles read before this one is its place on the screen. It must differ from the
    // tile's index for all four, so a shuffle that leaves even one tile at its own place fails.
    EXPECT_NE(std::ranges::count_if(bank, isBeforeIt), place);
  }

  // The wrong tap adds nothing to the clips heard: the list below has just the words' clips, the
  // page and the praise.
  Make(false);
  for (int word = 0; word < 4; ++word) Make(true);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Heard(), ElementsAre("start", "go", "name", "go", "page1", "good", "end"));
}

TEST_F(SentenceGamesTest, TheHandComesAfterASecondThenAfterEightAndAnyTapSendsItAway) {
  SetPages({"One two three."});
  Add("FillWordGameModule");
  const Ref<SceneObject> first = AwaitMoves()[0].object->Get<FillWord>()->Leader;
  const auto shows = [&] { return first->IsShown(); };
  EXPECT_NEAR(SecondsUntil(shows), 1, 0.1);
  EXPECT_NEAR(SecondsUntil(std::not_fn(shows)), 2.5, 0.1);
  EXPECT_NEAR(SecondsUntil(shows), 8, 0.1);
  Make(false);
  // The hand is out when the wrong tap comes. Had the tap left it there, this wait would end at
  // once instead of after 8 seconds.
  EXPECT_NEAR(SecondsUntil(shows), 8, 0.2);
}

TEST_F(SentenceGamesTest, OfEqualWordsEitherFillsTheGapAndTheHandShowsTheOneThatIsLeft) {
  SetPages({"A cat, a dog, a pig."});
  Add("FillWordGameModule");
  const std::vector<Answers::Move> moves = AwaitMoves();
  // The words are A, cat, a, dog, a, pig, numbered from 0. Tapping 0, 1 and 4 fills the third gap
  // with the last "a"; after "dog" the fifth gap needs an "a" again, and word 2 is the one still
  // free, so the hand must appear there.
  for (const int word : {0, 1, 4}) Touch(*moves[word].object);
  Touch(*moves[3].object);
  const Ref<SceneObject> left = moves[2].object->Get<FillWord>()->Leader;
  EXPECT_NEAR(SecondsUntil([&] { return left->IsShown(); }), 8, 0.6);
  FinishWith(ChildKind::Right);
}

TEST_F(SentenceGamesTest, FourPagesWithALineAreFilledAndWithoutAnyTheGameIsSkipped) {
  SetBook(6);
  PageData(2)["line"] = " ;; ";
  // Page 2 has marks but no words and the book has no page 9, so this module has nothing to play
  // and gives no "start". The next one is left with pages 3 and 1, the repeated 3 counting once.
  Add("FillWordGameModule", Texts{"2", "9"});
  Add("FillWordGameModule", Texts{"3", "2", "3", "1"});
  Add("FillWordGameModule");
  FinishWith(ChildKind::Wrong);
  EXPECT_THAT(HeardLike("start"), SizeIs(2));
  const Texts pages = HeardLike("page");
  ASSERT_THAT(pages, SizeIs(2 + 4));
  EXPECT_THAT(std::span(pages).first(2), UnorderedElementsAre("page1", "page3"));
  // A set drops duplicates, so a size of four proves that the module without a range took four
  // different pages.
  EXPECT_THAT(std::set(pages.begin() + 2, pages.end()), SizeIs(4));
}

// --- Dragging them back ---

struct Choice {
  const char* game;
  // The range goes to the module as it stands, while the pages are the clips expected from it, in
  // order.
  std::vector<std::string> range;
  std::vector<std::string> pages;
};
class PageChoiceTest : public SentenceGamesTest, public testing::WithParamInterface<Choice> {};

// For the range 2, 4, 9 one game expects page3 and page5, the other page2 and page4. The third
// page is in both cases the one with the lowest score among those left: page2 with 0.5 in the
// first, page3 with 0.8 in the second. Where scores tie, as pages 2 and 4 do at 0.5, the earlier
// page is expected.
TEST_P(PageChoiceTest, ThePagesFollowTheReadingScoresAndTheRange) {
  SetBook(5);
  AddModule("FillWordGameModule", {{"available_pages_range", {"5"}}});
  Add(GetParam().game, GetParam().range);
  // The scores are written while the opening game on page 5 is running, so they are in place
  // before the game under test has its turn.
  Reach();
  for (int index = 0; const float score : {1.0f, 0.5f, 0.8f, 0.5f, 1.0f, 0.6f})
    SaveLessonManager::S().SetUserReadingScore(LESSON_TYPE::Reading, index++, score);
  FinishWith(ChildKind::Right);
  const Texts heard = HeardLike("page");
  // The first clip belongs to the opening game and is left out of the comparison.
  EXPECT_EQ(Texts(heard.begin() + 1, heard.end()), GetParam().pages);
}

// The last score stands for a page that the book lacks.
INSTANTIATE_TEST_SUITE_P(
    Games, PageChoiceTest,
    testing::Values(Choice{"SentenceGameModule", {"2", "4", "9"}, {"page3", "page5", "page2"}},
                    Choice{"SentenceGameModule", {"2", "4"}, {"page1", "page2", "page3"}},
                    Choice{
                        "SentenceGameModuleTest", {"2", "4", "9"}, {"page2", "page4", "page3"}}));

TEST_F(SentenceGamesTest, SixWordsFlyAtMostEveryDropIsReportedAndAnEmptyLineIsPassedOver) {
  std::string endless;
  for (int word = 0; word < 40; ++word) endless += "caterpillar ";
  // "Mrs." ends no sentence and the line break parts two words, so page 1 gives four words and
  // "Go" is left out. Page 2 has nothing before its first stop and is passed over. Page 3 has
  // forty words, of which six fly.
  SetPages({"Yes, Mrs. Brown\ncan. Go", ". Nothing", endless});
  Add("SentenceGameModule");
  Make(false);
  // One drop, even a wrong one, is enough to store 3 here; WithoutTheHandAWordShowsWhereItBelongs
  // sets the same number beforehand and then sees no hand.
  EXPECT_EQ(Prefs().GetInt("WordGame"), 3);
  FinishWith(ChildKind::Right);

  EXPECT_THAT(PageStarts(), ElementsAre(1, 3));
  const std::vector<Json> drops = Reports(E_DATA_TYPE::SentenceGame);
  // One wrong drop, the four words of page 1 and the six of page 3. The praise is heard ten times,
  // as the wrong drop earns none.
  ASSERT_THAT(drops, SizeIs(1 + 4 + 6));
  EXPECT_EQ(drops[0]["IsCorrect"], false);
  Texts words;
  for (const Json& drop : std::span(drops).subspan(1, 4)) words.push_back(drop["Word"]);
  EXPECT_THAT(words, UnorderedElementsAre("Yes,", "Mrs.", "Brown", "can"));
  EXPECT_THAT(HeardLike("good"), SizeIs(10));
  EXPECT_THAT(HeardLike("oops"), IsEmpty());
  EXPECT_THAT(Stars(), IsEmpty());
}

TEST_F(SentenceGamesTest, ADashStaysInItsPlaceUnlessThereIsNothingElseAndSaintsEndNoSentence) {
  SetPages({"I go to St. Ives - by bus. Go", "- –"});
  Add("SentenceGameModule", Texts{"1", "2"});
  FinishWith(ChildKind::Right);
  Texts words = Reported(E_DATA_TYPE::SentenceGame, "Word");
  // Without its dash the first sentence has seven words, of which six fly; had "St." ended it,
  // there would be just four. The second line is nothing but dashes, so both of them become words.
  ASSERT_THAT(words, SizeIs(6 + 2));
  EXPECT_THAT(std::span(words).first(6), testing::Each(testing::Not("-")));
  EXPECT_THAT(std::span(words).last(2), UnorderedElementsAre("-", "–"));
}

TEST_F(SentenceGamesTest, AStopWithinAWordEndsNoSentence) {
  // The text after the expected end makes a missed stop visible, since "Go" or "red" would then be
  // the last word. A stop set too early shows as well, for instance as "9" instead of "9.30". The
  // stop that does end the sentence is not part of the word, nor is the closing quotation mark.
  for (const auto& [line, last] : {std::pair{"I live in the U.S.A. with a cat. Go", "cat"},
                                   {"At 9.30 a.m. we eat. Go", "eat"},
                                   {"We eat at 9.30. Go", "9.30"},
                                   {"I see a cat.It is red.", "cat"},
                                   {"“I see a cat.” Go", "cat"}})
    EXPECT_EQ(CreatWord::WordsOf(line).back(), last);
}

TEST_F(SentenceGamesTest, EqualWordsChangePlacesButACapitalIsNoSmallLetter) {
  SetPages({"a bee A cat a"});
  Add("SentenceGameModule");
  AwaitMoves();
  Play(2);
  const std::vector<AroundWord*> pieces = Shown<AroundWord>("Words");
  ASSERT_THAT(pieces, SizeIs(5));
  Refs<SceneObject> slots;
  // The slots are noted before the first drag, so the numbers below keep meaning the slots as
  // first dealt, whatever target a piece has later.
  for (const AroundWord* piece : pieces) slots.push_back(piece->ResoultTarget);
  // The pieces are a, bee, A, cat, a. Piece 0 is refused at slot 2, which wants the capital, but
  // accepted at slot 4; piece 4 then fits slot 0, which its twin has left free.
  for (const auto& [piece, slot] : {std::pair{0, 2}, {0, 4}, {4, 0}})
    Drag(*pieces[piece]->object, *slots[slot]);
  FinishWith(ChildKind::Right);
  std::vector<bool> right = Reported<bool>(E_DATA_TYPE::SentenceGame, "IsCorrect");
  // The drops that finish the lesson are reported too, so the list is cut down to the three made
  // here.
  right.resize(3);
  EXPECT_THAT(right, ElementsAre(false, true, true));
}

TEST_F(SentenceGamesTest, ALongSentenceStaysBelowTheBoxesAndItsLongWordsWithinThem) {
  SetPages({Join(Texts(6, "Hippopotamuses"), " ")});
  Add("SentenceGameModule");
  // The corner is a pointer to a member, so one lambda gives either the lower left or the upper
  // right corner in world space, where objects with different parents can be compared.
  const auto edge = [](const SceneObject& object, Vec2 Rect::*corner) {
    return object.ToWorld({object.LocalRect().*corner, 0});
  };
  AwaitMoves();
  EXPECT_LT(edge(Part("Plank"), &Rect::max).y, edge(Part("Box4"), &Rect::min).y);
  Play(3);
  // The width is checked over sixty steps and not just once, so a piece that outgrows its box
  // while it moves there is caught too.
  for (int frame = 0; frame < 60; ++frame, Frames()) {
    for (const AroundWord* piece : Shown<AroundWord>("Words")) {
      const SceneObject& sign = Part("Box" + std::to_string(piece->ColorIndex) + "/Sign");
      ASSERT_GT(edge(*piece->object, &Rect::min).x, edge(sign, &Rect::min).x);
      ASSERT_LT(edge(*piece->object, &Rect::max).x, edge(sign, &Rect::max).x);
    }
  }
}

// The system's buttons come and go, and a folded phone is opened.
TEST_F(SentenceGamesTest, NoWordOfALongSentenceIsOutOfReachOnceTheScreenHasChanged) {
  constexpr std::pair<glm::ivec2, glm::ivec2> kChanges[] = {{{1280, 720}, {1280, 700}},
                                                            {{1400, 516}, {900, 750}}};
  for (const char* game : {"SentenceGameModule", "SentenceGameModuleTest", "SandBeachGameModule",
                           "SandBeachGameModule_L1", "FillWordGameModule"}) {
    for (const auto& [before, after] : kChanges) {
      SCOPED_TRACE(Format("{0} {1}", game, after.x));
      SetPages(Texts(4,
                     "We see a monkey and an elephant and a rhinoceros and a crocodile at the zoo "
                     "and then we all go home to eat some strawberry cake in the garden"));
      Config()["lessons"] = Json::array();
      stage->SetScreenSize(before);
      Seat(ChildKind::Silent);
      Add(game);
      Reach();
      // The screen must not change before something is on offer, or the words would be laid out
      // for the new size from the start and the test would prove nothing.
      SecondsUntil([] { return !desktop::OnOffer().empty(); });
      stage->SetScreenSize(after);
      Seat(ChildKind::Right);
      EXPECT_EQ(PlayLesson(), "0");
    }
  }
}

TEST_F(SentenceGamesTest, AWordTooLongForItsBoxIsLargeInTheHand) {
  SetPages({"Hippopotamuses"});
  Add("SentenceGameModule");
  AwaitMoves();
  Play(1);
  const Ref<AroundWord> piece = Shown<AroundWord>("Words")[0];
  // The rest scale is the mark for both checks: this word starts out smaller than it, and after
  // the drag it has to be larger.
  EXPECT_LT(piece->object->LocalScale().x, AroundWord::kRestScale);
  Service<Hand>().Drag(ScreenCenter(*piece->object), ScreenCenter(*piece->ResoultTarget), 60);
  Play(0.3f);
  EXPECT_GT(piece->object->LocalScale().x, AroundWord::kRestScale);
}

TEST_F(SentenceGamesTest, APieceThatIsCaughtInFlightStaysWhereItIsDropped) {
  SetPages({"Hippopotamus"});
  Add("SentenceGameModule");
  Reach();
  SecondsUntil([] {
    const std::vector<AroundWord*> pieces = Shown<AroundWord>("Words");
    return !pieces.empty() && pieces[0]->IsFlying();
  });
  const Ref<AroundWord> piece = Shown<AroundWord>("Words")[0];
  Service<Hand>().Drag(ScreenCenter(*piece->object), ScreenCenter(*piece->ResoultTarget), 3);
  // If the drop did not end the flight, the piece would go on moving during this pause and the
  // position check would fail.
  Play(1.2);
  ASSERT_THAT(Reports(E_DATA_TYPE::SentenceGame), SizeIs(1));
  EXPECT_EQ(piece->object->LocalPosition(), piece->ResoultTarget->LocalPosition());
  FinishWith(ChildKind::Right);
  EXPECT_THAT(PageStarts(), ElementsAre(1, 1));  // a short book's pages come round again
}

TEST_F(SentenceGamesTest, WithoutTheHandAWordShowsWhereItBelongs) {
  SetPages({"One two three."});
  Prefs().SetInt("WordGame", 3);
  Add("SentenceGameModule");
  AwaitMoves();
  EXPECT_NEAR(SecondsUntil([] { return LooseWords() == 3 + 1; }), 6, 0.2);
  EXPECT_FALSE(HandShows());
  FinishWith(ChildKind::Right);
}

TEST_F(SentenceGamesTest, TheHandShowsThePlaceAndThenAWordHopsThere) {
  SetPages({"One two three."});
  Add("SentenceGameModule");
  AwaitMoves();
  const float hand = SecondsUntil([this] { return HandShows(); });
  EXPECT_LT(hand, 3);
  // The second wait begins where the first one ended, so their sum is the time since the moves
  // came on offer: 6 seconds, the same as without the hand.
  EXPECT_NEAR(hand + SecondsUntil([] { return LooseWords() == 3 + 1; }), 6, 0.2);
  FinishWith(ChildKind::Right);
}

TEST_F(SentenceGamesTest, AWordThatACallCutsOffGoesBackAndIsNoAnswer) {
  SetPages({"cat"});
  Add("SentenceGameModule");
  const Ref<AroundWord> piece = AwaitMoves()[0].object->Get<AroundWord>();
  const Vec2 from = ScreenCenter(*piece->object), slot = ScreenCenter(*piece->ResoultTarget);
  Service<Input>().Press(from);
  Frames();
  // The second step brings the word right onto its slot, so letting go there would count as a
  // right answer. Losing the focus must instead send it back and report nothing.
  for (const float share : {0.5f, 1.0f}) {
    Service<Input>().Move(Lerp(from, slot, share));
    Frames();
  }
  stage->focusChanged(false);
  Frames();
  stage->focusChanged(true);
  EXPECT_THAT(Reports(E_DATA_TYPE::SentenceGame), IsEmpty());
  EXPECT_LT(glm::distance(ScreenCenter(*piece->object), from), 20);
  FinishWith(ChildKind::Right);
}

TEST_F(SentenceGamesTest, AFingerThatLandsBesideAShortWordStillTakesIt) {
  SetPages({"a"});
  Add("SentenceGameModuleTest");  // whose words are the smaller ones
  const Ref<AroundWord> piece = AwaitMoves()[0].object->Get<AroundWord>();
  SceneObject* finger = SceneObject::Make("Finger", piece->object->Parent());
  // The finger is a sibling of the word, so both positions are in the same space. It lands about
  // 81 units away, the root of 60² + 55², and the word must still end exactly on its slot.
  finger->SetLocalPosition(piece->object->LocalPosition() + Vec3(60, 55, 0));
  Service<Hand>().Drag(ScreenCenter(*finger), ScreenCenter(*piece->ResoultTarget), 3);
  Play(0.5);
  EXPECT_EQ(piece->object->LocalPosition(), piece->ResoultTarget->LocalPosition());
}

TEST_F(SentenceGamesTest, TheTwinGivesThreeStarsALineReportsNothingAndLeavesGapsAlone) {
  SetPages({"A   gap.", "Go go.", "The end."});
  Add("SentenceGameModuleTest");
  FinishWith(ChildKind::Wrong);
  EXPECT_THAT(Stars(), ElementsAre(3, 3, 3));
  // Two words on each of three pages make six; the run of spaces in "A   gap." must not count as a
  // word of its own.
  EXPECT_THAT(HeardLike("good"), SizeIs(6));
  EXPECT_THAT(Reports(E_DATA_TYPE::SentenceGame), IsEmpty());
  EXPECT_THAT(PageStarts(), IsEmpty());
  EXPECT_EQ(Prefs().GetInt("WordGame"), 0);
}

TEST_F(SentenceGamesTest, TheTwinLaysEachPagesAnimationOnItsLargePicture) {
  SetPages({"One.", "Two.", "Three."});
  Config()["spine_animation"] = {
      {"json", Publish("skeletons/book.json", R"({"bones": [{"name": "root"}],
                                                  "animations": {"p1": {}, "p2": {}, "p3": {}}})")},
      {"atlas",
       Publish("skeletons/book.atlas", "book.png\nsize: 8,8\nbody\n  xy: 0,0\n  size: 8,8\n")},
      {"png", Picture("book")}};
  Add("SentenceGameModuleTest");
  // Each page is a single word, so one right move finishes it and brings up its large picture.
  for (const char* animation : {"p1", "p2"}) {
    Make(true);
    const std::vector<SkeletonView*> views = Shown<SkeletonView>("Radiance");
    ASSERT_THAT(views, SizeIs(1));
    EXPECT_EQ(views[0]->Animation(), animation);
  }
}

TEST_F(SentenceGamesTest, ADropCountsUpToEightyUnitsFromItsOwnSlot) {
  SetPages({"go on"});
  Add("SentenceGameModule");
  const Ref<AroundWord> piece = AwaitMoves()[0].object->Get<AroundWord>();
  const std::vector<AroundWord*> both = Shown<AroundWord>("Words");
  const Vec3 own = piece->ResoultTarget->LocalPosition();
  // The comparison serves as an index: if the piece is the first of the two it yields 1, otherwise
  // 0, so it picks the other word.
  const Vec3 other = both[both[0] == piece]->ResoultTarget->LocalPosition();
  SceneObject* mark = SceneObject::Make("Mark", piece->object->Parent());

  // 83 and 77 units lie on either side of the limit of 80. The wrong drops come first, because the
  // same piece has to be free to be dragged again.
  for (const auto& [place, right] :
       {std::pair(other, false), {own + Vec3(0, 83, 0), false}, {own + Vec3(0, 77, 0), true}}) {
    mark->SetLocalPosition(place);
    Service<Hand>().Drag(ScreenCenter(*piece->object), ScreenCenter(*mark), 3);
    Play(0.5);
    EXPECT_EQ(Reports(E_DATA_TYPE::SentenceGame).back()["IsCorrect"], right);
  }
  EXPECT_THAT(Reports(E_DATA_TYPE::SentenceGame), SizeIs(3));
}

TEST_F(SentenceGamesTest, ALineThatIsSentOffGlidesOnlyAfterItsPictureHasFaded) {
  SceneObject* board = Screen(R"(<LessonModule.Sentence.Deal>
      <WordDeal BGImage="Pictures" TargetTran="Box0"/></LessonModule.Sentence.Deal>)");
  WordDeal& deal = *board->Get<WordDeal>();
  int raised = 0;
  // Counting the calls, rather than noting that one came, also shows that the event is raised once
  // and not repeated.
  deal.ResectStart.Add(&deal, [&] { ++raised; });
  deal.StartRoutine(deal.EndWordMove());
  Play(0.8);
  EXPECT_EQ(raised, 0);
  Play(0.6);
  EXPECT_EQ(raised, 1);
  EXPECT_LT(glm::distance(board->Find("Words")->Position(), board->Find("Box0")->Position()), 0.01);
}

}  // namespace
}  // namespace nimbra
