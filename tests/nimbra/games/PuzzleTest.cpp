#include <filesystem>
#include <set>

#include "engine/draw/PictureFile.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Preferences.h"
#include "engine/ui/Input.h"
#include "engine/ui/Receivers.h"
#include "engine/ui/Text.h"
#include "nimbra/course/CourseCategory.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/games/puzzle/PuzzleGameModule.h"
#include "nimbra/props/jigsaw/Jigsaw.h"
#include "tests/nimbra/games/BookGameTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

constexpr char kSix[] = "PuzzleGameModule";
constexpr char kFour[] = "PuzzleGameModule_L1";
constexpr char kOlder[] = "PuzzleGameModuleTest";

class PuzzleTest : public BookGameTest {
 protected:
  PuzzleTest() { SetBook(7); }

  void AddPuzzle(const char* game, const std::optional<Texts>& range = {}) {
    Add(game, range);
    for (const char* key : {"short_encourage", "long_encourage", "feedback_help", "part_ending"})
      Config()["lessons"].back()[key] = Lines({key});
  }

  // The board on show, once its pieces take presses.
  Jigsaw& AwaitBoard() {
    SceneObject* game = Reach().object;
    Jigsaw* board = nullptr;
    SecondsUntil([&] {
      board = game->FindBelow<Jigsaw>(Among::Shown);
      return board && std::ranges::any_of(board->Pieces, &JigsawPiece::CanBeTouched);
    });
    return *board;
  }

  void Drag(const SceneObject& object, Vec2 to) {
    Service<Hand>().Drag(ReachablePoint(object).value(), to);
    AwaitHand();
    Frames();
  }
  void Drag(const Component* piece, const Component* slot) {
    Drag(*piece->object, ScreenCenter(*slot->object));
  }

  // The board may leave with its last piece.
  void Solve(Jigsaw& solved) {
    const Ref<Jigsaw> board(&solved);
    for (int i = 0; board && i < board->Count(); ++i)
      if (!board->Pieces[i]->IsHome()) Drag(board->Pieces[i], board->Slots[i]);
  }
};

TEST_F(PuzzleTest, NoDealLeavesAPieceAtHome) {
  for (int deal = 0; deal < 300; ++deal) {
    const std::vector<int> slots = Jigsaw::NoneAtHome(2 + deal % 5);
    ASSERT_EQ(std::set(slots.begin(), slots.end()).size(), slots.size());
    for (int piece = 0; piece < std::ssize(slots); ++piece) ASSERT_NE(slots[piece], piece);
  }
}

TEST_F(PuzzleTest, ThePagesDecideTheRoundsAndWhatSheReads) {
  const struct {
    const char* game;
    std::optional<Texts> range;
    size_t readings, pages;
  } cases[] = {{kSix, {}, 7, 4},  // the last picture is not read again
               {kSix, Texts{"5", "x", "2", "44"}, 3, 2},
               {kSix, Texts{}, 7, 4},
               {kFour, {}, 8, 4},
               {kFour, Texts{"3", "3"}, 4, 1},
               {kFour, Texts{"x"}, 0, 0}};
  Seat(ChildKind::Right);
  for (const auto& [game, range, readings, pages] : cases) {
    SCOPED_TRACE(Format("{0}, {1} pages", game, pages));
    Config()["lessons"] = Json::array();
    log.clear();
    AddPuzzle(game, range);
    EXPECT_EQ(PlayLesson(), pages > 0 ? "0" : "-4");
    const Texts read = HeardLike("page");
    EXPECT_EQ(read.size(), readings);
    EXPECT_EQ(std::set(read.begin(), read.end()).size(), pages);
    EXPECT_EQ(HeardLike("part_ending").size(), game == kSix ? pages : 0);
    EXPECT_EQ(Heard().back(), "end");
    EXPECT_THAT(Stars(), IsEmpty());
  }
}

// The cover and page 1 have figures that act, page 2 has none.
TEST_F(PuzzleTest, TheFiguresOfAFinishedPictureActOnItsOwnBackgroundUntilTheNextOne) {
  PageData(0)["spine"] = {
      {"animation", Publish("book.json", R"({"bones": [{"name": "root"}], "animations": {
          "0": {}, "0-alive": {"events": [{"time": 3, "name": "turn"}]},
          "1": {}, "1-alive": {"events": [{"time": 3, "name": "turn"}]}, "2": {}}})")},
      {"rigging", Publish("book.atlas", "book.png\nsize: 8,8\nbody\n  xy: 0,0\n  size: 8,8\n")},
      {"texture", Picture("book")},
      {"backgrounds", {Picture("scene1"), Picture("scene2"), Picture("cover")}}};
  AddPuzzle(kSix, Texts{"0", "1", "2"});
  Texts scenes;
  for (int round = 0; round < 3; ++round) {
    Jigsaw& board = AwaitBoard();
    const SceneObject& stage = *board.object->Find("Acting")->Find("Stage");
    EXPECT_FALSE(stage.IsShown());
    Solve(board);
    const RawImage& scenery = *stage.FindBelow<RawImage>();
    EXPECT_EQ(stage.IsShown(), scenery.texture != nullptr);
    scenes.push_back(scenery.texture ? std::filesystem::path(scenery.texture->name).stem() : "");
  }
  EXPECT_THAT(scenes, UnorderedElementsAre("", EndsWith("scene1"), EndsWith("cover")));
}

TEST_F(PuzzleTest, ASquareBoardIsAsLargeOnAPhoneThatIsUnfoldedAsOnAPad) {
  const auto width = [](const Jigsaw& board) {
    return board.object->Size().x * board.object->WorldScale().x;
  };
  AddPuzzle(kSix, Texts{"2"});
  const Jigsaw& unfolded = AwaitBoard();
  stage->SetScreenSize({1024, 768});
  Play(0.1);
  const float onPad = width(unfolded);
  FinishWith(ChildKind::Right);

  Seat(ChildKind::Silent);
  Config()["lessons"] = Json::array();
  AddPuzzle(kSix, Texts{"2"});
  EXPECT_NEAR(width(AwaitBoard()), onPad, 0.01);
}

TEST_F(PuzzleTest, AFingerTakesHoldOfAStripsPiecesOnAScreenHeldUpright) {
  stage->SetScreenSize({720, 1280});
  PageData(2)["pic"] = Publish("strip.png", EncodePng(Texture({20, 140}, kWhite).Read()));
  AddPuzzle(kSix, Texts{"2"});
  FinishWith(ChildKind::Right);
}

TEST_F(PuzzleTest, WithoutAPictureTheBoardStaysAsItIsDrawn) {
  PageData(2)["pic"] = "";
  AddPuzzle(kSix, Texts{"2"});
  const Vec2 size = AwaitBoard().object->Size();
  EXPECT_GT(size.x, 1.4f * size.y);
}

TEST_F(PuzzleTest, TheHandShowsTwoSwapsAndEveryDropIsReported) {
  AddPuzzle(kFour, Texts{"2"});
  Jigsaw& board = AwaitBoard();
  EXPECT_TRUE(HandShows());
  EXPECT_EQ(Prefs().GetInt("PuzzleGame_LV1"), 1);
  Drag(board.Pieces[3], board.Slots[0]);  // which is closed
  EXPECT_EQ(board.Pieces[3]->ParentIcon, board.Slots[2]);
  EXPECT_TRUE(HandShows());

  Drag(board.Pieces[3], board.Slots[3]);
  EXPECT_EQ(board.PiecesHome(), 2);
  EXPECT_FALSE(HandShows());
  EXPECT_NEAR(SecondsUntil([&] { return board.Pieces[0]->CanDrag; }), 1, 0.2);  // her praise
  EXPECT_TRUE(HandShows());
  Drag(board.Pieces[0], board.Slots[0]);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Heard(), ElementsAre("start", "page2", "good", "page2", "end"));

  const std::vector<Json> fills = Reports(E_DATA_TYPE::PuzzleGameFillBlank);
  const std::vector<Json> swaps = Reports(E_DATA_TYPE::PuzzleGameChange);
  ASSERT_EQ(fills.size(), 1);
  EXPECT_EQ(fills[0]["PartID"], 3);
  EXPECT_EQ(fills[0]["IsCorrect"], false);
  ASSERT_EQ(swaps.size(), 2);
  EXPECT_EQ(swaps[0]["FirstPartID"], 3);
  EXPECT_EQ(swaps[0]["SecondPartID"], 2);
  EXPECT_EQ(swaps[0]["IsFirstCorrect"], true);
  EXPECT_EQ(swaps[0]["IsSecondCorrect"], true);
  EXPECT_LT(swaps[0]["StartTime"], swaps[0]["EndTime"]);
}

TEST_F(PuzzleTest, APieceThatIsHeldSettlesWhenItIsLetGoAndOnlyAPauseIsNoDrop) {
  AddPuzzle(kFour, Texts{"2"});
  Jigsaw& board = AwaitBoard();
  JigsawPiece& held = *board.Pieces[2];
  Input& input = Service<Input>();
  const Vec2 start = ScreenCenter(*held.object), away = start + Vec2(0, 200);
  const auto hold = [&] {
    input.Press(start, 2);
    input.Move(away, 2);
    Frames();
    EXPECT_TRUE(held.IsDraging());
  };
  for (const bool isPause : {false, true}) {
    hold();
    isPause ? input.PressKey(Key::Escape) : stage->focusChanged(false);
    Frames();
    input.Release(away, 2);
    Frames();
    EXPECT_EQ(held.object->Parent(), board.Slots[3]->object);
    EXPECT_THAT(Reports(E_DATA_TYPE::PuzzleGameFillBlank), SizeIs(1));
  }
  Play(1);
  input.PressKey(Key::Escape);  // the lesson goes on
  Frames(2);

  hold();
  Drag(board.Pieces[3], board.Slots[3]);
  EXPECT_EQ(Reports(E_DATA_TYPE::PuzzleGameChange).at(0)["IsSecondCorrect"], false);
  EXPECT_EQ(board.PiecesHome(), 1);
  input.Release(away, 2);
  Frames();
  EXPECT_EQ(board.PiecesHome(), 2);
}

TEST_F(PuzzleTest, ASwapIsDoneWhenBothPiecesAreHomeHoweverTheyGotThere) {
  AddPuzzle(kFour, Texts{"2"});
  Jigsaw& board = AwaitBoard();
  Input& input = Service<Input>();
  const auto swapWhileHolding = [&](int held) {
    const Vec2 start = ScreenCenter(*board.Pieces[held]->object), away = start + Vec2(0, 200);
    input.Press(start, 2);
    input.Move(away, 2);
    Frames();
    Drag(board.Pieces[held + 1], board.Slots[held + 1]);
    Play(3);
    return away;
  };
  const Vec2 held = swapWhileHolding(2);
  EXPECT_THAT(Heard(), ElementsAre("start", "page2"));
  input.Release(held, 2);
  SecondsUntil([&] { return board.Pieces[0]->CanDrag; });

  swapWhileHolding(0);
  EXPECT_EQ(board.PiecesHome(), 3);
  input.PressKey(Key::Escape);
  Play(1);
  EXPECT_EQ(board.PiecesHome(), 4);
  input.PressKey(Key::Escape);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Heard(), ElementsAre("start", "page2", "good", "page2", "end"));
}

TEST_F(PuzzleTest, SheEncouragesOnlyAfterTheFirstPieceAndHintsOnlyDuringPlay) {
  AddPuzzle(kSix, Texts{"2", "3"});
  Jigsaw& board = AwaitBoard();
  EXPECT_NEAR(SecondsUntil([&] { return HandShows(); }), 3, 0.2);
  Play(50);
  EXPECT_EQ(Heard().size(), 2);
  SceneObject& whole = *Running()->object->Find("Whole");
  EXPECT_LT(SecondsUntil([&] { return whole.IsShown(); }), 7);

  for (const float scale : {2, 1}) {
    Tap("Whole/Picture");
    Play(0.2);
    EXPECT_EQ(whole.Child(0)->LocalScale().x, scale);
    Shot(Format("whole{0}", scale));
  }
  EXPECT_FALSE(Running()->object->Find("Pad/Hint")->IsShown());

  Drag(board.Pieces[0], board.Slots[0]);
  EXPECT_FALSE(HandShows());
  EXPECT_NEAR(AwaitClip("short_encourage"), 10, 0.2);
  Tap("Phone/Hint");
  Play(0.2);
  EXPECT_EQ(Heard().back(), "feedback_help");
  EXPECT_EQ(
      std::ranges::count_if(board.Flashes(), [](Graphic* flash) { return flash->color.a > 0; }), 1);

  Solve(board);
  Tap("Phone/Hint");
  AwaitClip("part_ending");
  EXPECT_EQ(HeardLike("feedback_help").size(), 1);
  EXPECT_THAT(HeardLike("oops"), IsEmpty());
  AwaitBoard();
  Play(5);
  EXPECT_FALSE(HandShows());
}

TEST_F(PuzzleTest, AChildWhoComesBackHearsTheRuleOnlyIfSheWasWaitingForATouch) {
  AddPuzzle(kSix, Texts{"2"});
  Config()["lessons"].back()["session_rule"] = Lines({"rule"});
  Jigsaw& board = AwaitBoard();
  PuzzleGameModule& game = Reach<PuzzleGameModule>();
  game.SetIsWaitingClicking();
  for (int comesBack = 0; comesBack < 2; ++comesBack) {
    game.OnUserBack();
    Play(6);
    EXPECT_EQ(HeardLike("rule").size(), 1);
  }
  Solve(board);
  EXPECT_EQ(PlayLesson(), "0");
}

TEST_F(PuzzleTest, APieceThatIsTakenOutOfItsSlotLeavesItEmptyAndCanStillComeHome) {
  AddPuzzle(kSix, Texts{"2"});
  Jigsaw& board = AwaitBoard();
  JigsawPiece& piece = *board.Slots[0]->ChildItem;
  board.PiceBackToDrag(piece);
  piece.object->SetLocalPosition({-700, 0, 0});
  Drag(board.Pieces[0], board.Slots[0]);
  EXPECT_EQ(Reports(E_DATA_TYPE::PuzzleGameFillBlank).at(0)["IsCorrect"], true);
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
}

TEST_F(PuzzleTest, ASlotThatIsDownTakesNoPieceAndThePieceLosesItsOwn) {
  AddPuzzle(kSix, Texts{"2"});
  Jigsaw& board = AwaitBoard();
  JigsawPiece& piece = *board.Pieces[0];
  JigsawSlot& from = *piece.ParentIcon;
  JigsawSlot& home = *board.Slots[0];
  const JigsawPiece* occupant = home.ChildItem;
  home.IsDown = true;
  Drag(&piece, &home);
  EXPECT_EQ(home.ChildItem, occupant);
  EXPECT_FALSE(piece.ParentIcon || from.ChildItem);
  EXPECT_EQ(Reports(E_DATA_TYPE::PuzzleGameFillBlank).at(0)["IsCorrect"], false);

  home.IsDown = false;
  Drag(&piece, &from);
  Solve(board);
  EXPECT_TRUE(board.IsWhole());
}

// --- The older game ---

TEST_F(PuzzleTest, TheFirstPagesSecondsEarnTheStarsOfBoth) {
  lesson["type"] = "reading";
  for (const int seconds : {14, 15}) {
    Config()["lessons"] = Json::array();
    log.clear();
    host.calls.clear();
    AddPuzzle(kOlder);
    Jigsaw& six = AwaitBoard();
    Play(1.5);
    for (int i = 0; i < 5; ++i) Drag(six.Pieces[i], six.Slots[i]);
    const Text& counter = *FindChild<Text>(Running()->object, "Seconds");
    SecondsUntil([&] { return counter.GetText() == std::to_string(seconds); });
    Solve(six);
    AwaitClip(HeardLike("page").at(0));
    Play(3);

    Jigsaw& nine = AwaitBoard();
    ASSERT_EQ(nine.Count(), 9);
    Play(seconds == 14 ? 20 : 1);
    Solve(nine);
    EXPECT_EQ(PlayLesson(), "0");
    const int stars = seconds == 14 ? 3 : 2;
    EXPECT_THAT(Stars(), ElementsAre(stars, stars));
    EXPECT_THAT(Reports(E_DATA_TYPE::PuzzleGameFillBlank), IsEmpty());
  }
}

TEST_F(PuzzleTest, AHintBeforeTheLastPieceEndsWithItsBoard) {
  lesson["type"] = "reading";
  for (int page = 0; page < 7; ++page) PageData(page).erase("read_json");
  AddPuzzle(kOlder);
  Jigsaw& board = AwaitBoard();
  Play(1.5);
  for (int i = 0; i < 5; ++i) Drag(board.Pieces[i], board.Slots[i]);
  Tap("Hint");
  Play(0.2);
  Solve(board);
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Stars().size(), 2);
}

TEST_F(PuzzleTest, APieceFromTheTrayTakesOnlyAnEmptySlotAndWagsInAWrongOne) {
  lesson["type"] = "reading";
  AddPuzzle(kOlder);
  Config()["lessons"].back()["idle_sentence"] = Lines({"idle"});
  Jigsaw& board = AwaitBoard();
  AwaitClip("idle");
  Play(3.2);
  EXPECT_EQ(HeardLike("idle").size(), 2);

  Drag(board.Pieces[0], board.Slots[1]);
  const Vec3 inTray = board.Pieces[1]->object->Position();
  Drag(board.Pieces[1], board.Slots[1]);
  EXPECT_NEAR(glm::distance(board.Pieces[1]->object->Position(), inTray), 0, 0.001);
  Drag(board.Pieces[1], board.Slots[0]);
  for (int i = 2; i < 6; ++i) Drag(board.Pieces[i], board.Slots[i]);
  const auto wags = [&] { return board.Pieces[0]->object->LocalRotation() != kNoRotation; };
  EXPECT_NEAR(SecondsUntil(wags), 3, 0.2);

  Service<Input>().Press(ReachablePoint(*board.Pieces[0]->object).value());
  Frames();
  Service<Input>().Move(ScreenCenter(*board.Slots[0]->object));
  Frames();
  stage->focusChanged(false);  // which drops it where it is
  Frames();
  EXPECT_TRUE(board.IsWhole());
}

// With the widths of narrow pieces: one lies at 0, the other at 1.5.
TEST_F(PuzzleTest, AFingerBesideANarrowLoosePieceTakesTheNearestOne) {
  lesson["type"] = "reading";
  for (int page = 0; page < 7; ++page)
    PageData(page)["pic"] = Publish("upright.png", EncodePng(Texture({90, 160}, kWhite).Read()));
  AddPuzzle(kOlder);
  Jigsaw& board = AwaitBoard();
  Play(1.5);
  SceneObject &one = *board.Pieces[0]->object, &other = *board.Pieces[1]->object;
  one.SetRotation(kNoRotation);
  other.SetRotation(kNoRotation);
  const Vec3 width = one.ToWorld({one.Size().x, 0, 0}) - one.ToWorld(Vec3(0));
  other.SetPosition(one.Position() + 1.5f * width);
  const Vec2 start = ScreenCenter(one), way = (ScreenCenter(other) - start) / 1.5f;
  const std::pair<float, const SceneObject*> cases[] = {
      {-0.9f, &one}, {-0.6f, &one}, {0.7f, &one}, {0.8f, &other}, {2.1f, &other}, {2.4f, &other}};
  for (const auto& [at, nearest] : cases) EXPECT_EQ(ObjectAt(start + at * way), nearest) << at;

  // It takes nothing from a slot, where a drop would miss it.
  const SceneObject& slot = *board.Slots[4]->object;
  one.SetPosition(slot.Position() + 1.1f * width);
  EXPECT_EQ(ObjectAt(ScreenCenter(slot) + 0.4f * way), &slot);
}

TEST_F(PuzzleTest, ASliceSnapsOnlyNearItsPlaceAndNeverGetsOutOfReach) {
  AddPuzzle(kOlder);
  SceneObject& loose = *Reach().object->Find("Loose");
  SecondsUntil([&] { return loose.ChildCount() == 5; });
  Play(1);
  DragObjectBase& slice = *loose.Child(4)->Get<DragObjectBase>();
  const Vec2 screen = Stage::Current().ScreenSize();
  Drag(*slice.object, {0.95f * screen.x, 0.5f * screen.y});
  EXPECT_LT(ScreenCenter(*slice.object).x, 0.7f * screen.x);

  const Vec2 home = ScreenCenter(*slice.TargetPos), unit{screen.x / 1920, 0};
  Drag(*slice.object, home + 150.0f * unit);
  EXPECT_TRUE(slice.CanDrag);
  Drag(*slice.object, home + 90.0f * unit);
  EXPECT_EQ(loose.ChildCount(), 4);
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3));
  EXPECT_EQ(HeardLike("good").size(), 5);
}

TEST_F(PuzzleTest, APauseCostsNoStar) {
  AddPuzzle(kOlder);
  SceneObject& loose = *Reach().object->Find("Loose");
  SecondsUntil([&] { return loose.ChildCount() == 5; });
  Play(1);
  for (int press = 0; press < 2; ++press) {  // the second one goes on
    Service<Input>().PressKey(Key::Escape);
    Play(60 * (1 - press));
  }
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3));
}

TEST_F(PuzzleTest, ThePickerChoosesTheTurnOverBoardAndTooFewWordsEndTheGame) {
  const struct {
    const char* picked;
    int words;
    size_t pairs;
  } cases[] = {{"/Json/TurnOverGame.json", 4, 4}, {"/Json/TurnOverGame.json", 3, 0}, {"", 1, 0}};
  Seat(ChildKind::Right);
  AddPuzzle(kOlder);
  for (const auto& [picked, words, pairs] : cases) {
    log.clear();
    host.calls.clear();
    SetWordCount(words);
    CourseCategory::S().GameJsonUrl = picked;
    EXPECT_EQ(PlayLesson(), pairs > 0 ? "0" : "-4");
    EXPECT_EQ(HeardLike("good").size(), pairs);
    EXPECT_EQ(Stars(), std::vector(pairs > 0 ? 1 : 0, 3));
    EXPECT_EQ(HeardLike("end").size(), 1);
  }
}

}  // namespace
}  // namespace nimbra
