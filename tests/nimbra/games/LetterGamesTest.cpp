#include <map>
#include <set>

#include "engine/draw/RawImage.h"
#include "engine/io/Preferences.h"
#include "engine/media/AudioSource.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Input.h"
#include "nimbra/games/letters/LetterPlace.h"
#include "nimbra/games/letters/LetterTile.h"
#include "nimbra/games/letters/PhonicsDragItem.h"
#include "nimbra/lesson/interrupt/InterruptManager.h"
#include "nimbra/lesson/parts/BrushStrokes.h"
#include "nimbra/lesson/parts/OptionCard.h"
#include "nimbra/lesson/parts/PhonicsSplit.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/props/GameLead.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/stage/nimbra/WordGameTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::StartsWith;
using testing::UnorderedElementsAre;

class LetterGamesTest : public WordGameTest {
 protected:
  // "un [do]" has the root in brackets; a part is read as "part-un".
  void GiveParts(int word, const Texts& parts) {
    for (std::string part : parts) {
      const bool root = std::erase_if(part, [](char c) { return c == '[' || c == ']'; });
      WordData(word)["etymon_config"]["items"].push_back(
          {{"chars", part},
           {"state", root ? "main" : "assist"},
           {"animoji_id", Lines({"part-" + part})[0]}});
    }
  }
  void GiveLetterWord(int letter, const std::string& word) {
    WordData(letter)["letterWords"]["key" + word] = Lines({"say-" + word})[0];
    Config()["animojis"]["say-" + word]["line"] = word;
  }
  static SceneObject& SlotOf(const std::string& part) {
    return *Showing<PhonicsDragItem>(part).Get<PhonicsDragItem>()->TargetRect;
  }
};

TEST_F(LetterGamesTest, WithoutContentEachSaysWhatItShouldAndEnds) {
  SetWords({""});
  for (const char* game : {"CatchingThiefGameModule", "SelectCorrectFirstLetterModule",
                           "CaterpillarGameModule", "PhonicsDragModule"})
    Add(game);
  GiveParts(0, {"[]"});
  GiveLetterWord(0, "");
  EXPECT_EQ(PlayLesson(), "-4");
  EXPECT_THAT(Heard(), ElementsAre("start", "end", "start", "end"));
  EXPECT_THAT(Reports(E_DATA_TYPE::PageStart), IsEmpty());
}

// --- The letter's picture ---

TEST_F(LetterGamesTest, ALetterInBothCasesLiesOnlyAmongLetterPicturesAndNeverBesideItsOwn) {
  SetWords({"Mm", "Ss", "Kk", "Oo", "b", "c"});
  for (int word = 0; word < 4; ++word) WordData(word)["choose_pic"] = "n";
  Add("PointRightPicAlphabetModule");
  EXPECT_EQ(Reach().TotalStar, 3 * (6 + 4));

  for (int round = 0; round < 6; ++round) {
    AwaitTurn();
    const std::string word = Reported(E_DATA_TYPE::WordInfo, "Word").back();
    SCOPED_TRACE(word);
    Ref<OptionCard> right, letterPicture;
    ASSERT_EQ(AllShown<OptionCard>().size(), 4u);
    for (OptionCard* card : AllShown<OptionCard>()) {
      const std::string picture =
          std::filesystem::path(card->Picture->Picture->texture->name).stem();
      if (picture.ends_with(word + "-choose")) {
        right = card;
      } else if (picture.starts_with("Letter")) {
        letterPicture = card;
        EXPECT_NE(picture.back(), word.front());
      } else {
        EXPECT_THAT(picture, testing::AnyOf(EndsWith("b-choose"), EndsWith("c-choose")));
        EXPECT_EQ(word.size(), 1u);
      }
    }
    Touch(*letterPicture->object);
    EXPECT_EQ(Choices(E_DATA_TYPE::PickResult).back(), ">" + word);
    AwaitTurn();
    Touch(*right->object);
    EXPECT_EQ(Heard().back(), "good");  // she does not wait for the card
  }
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_EQ(Stars(), std::vector(6, 2));
}

TEST_F(LetterGamesTest, BesideALetterThatIsJustASoundLiesNoneOfThatSound) {
  SetWords({"c", "oa", "ea"});
  WordData(0)["phonemes"] = Json::parse(R"([[["c", ["K"]]]])");
  WordData(1)["phonemes"] = Json::parse(R"([[["oa", ["OW"]]]])");
  WordData(2)["phonemes"] = Json::parse(R"([[["ea", ["IY"]]]])");
  const std::map<std::string, const char*> sameSound{
      {"c", "LetterK"}, {"oa", "LetterO"}, {"ea", "LetterE"}};
  constexpr int kPlays = 12;
  for (int play = 0; play < kPlays; ++play) Add("PointRightPicAlphabetModule");
  for (int round = 0; round < 3 * kPlays; ++round) {
    AwaitTurn();
    const std::string word = Reported(E_DATA_TYPE::WordInfo, "Word").back();
    ASSERT_EQ(AllShown<OptionCard>().size(), 4u);
    for (OptionCard* card : AllShown<OptionCard>()) {
      const std::string& picture = card->Picture->Picture->texture->name;
      EXPECT_FALSE(Contains(picture, sameSound.at(word))) << word;
      if (picture.ends_with(word + "-choose.png")) Touch(*card->object);
    }
    SecondsUntil([&] { return std::ssize(Stars()) > round; });
  }
}

TEST_F(LetterGamesTest, LettersLieBesideEachOtherThoughTheyHaveOneFigure) {
  SetWords({"a", "b", "c", "d"});
  for (int word = 0; word < 4; ++word) WordData(word)["pic-cartoon-select"] = Picture("none");
  for (int play = 0; play < 3; ++play) Add("PointRightPicAlphabetModule");
  Seat(ChildKind::Right);
  Reach();
  int letters = 0;
  for (int round = 0; round < 12; ++round) {
    SecondsUntil([&] { return std::ssize(Reported(E_DATA_TYPE::WordInfo, "Word")) > round; });
    for (OptionCard* card : AllShown<OptionCard>())
      letters += Contains(card->Picture->Picture->texture->name, "-choose");
  }
  EXPECT_GT(letters, 12) << "the answers alone";
}

TEST_F(LetterGamesTest, WhatBeginsWithAFoundLetterComesWithItUntilTheNextIsAsked) {
  SetWords({"a", "b"});
  WordData(1)["pic-cartoon-live"] = "";
  Add("PointRightPicAlphabetModule");
  for (int round = 0; round < 2; ++round) {
    AwaitTurn();
    EXPECT_FALSE(Part("Thing").IsShown());
    const std::string letter = Reported(E_DATA_TYPE::WordInfo, "Word").back();
    for (OptionCard* card : AllShown<OptionCard>())
      if (card->Picture->Picture->texture->name.ends_with(letter + "-choose.png"))
        Touch(*card->object);
    Play(0.5);
    EXPECT_EQ(Part("Thing").IsShown(), letter == "a") << letter;
  }
}

TEST_F(LetterGamesTest, TheRowOfFoundLettersAwaitsTheLastOneThoughSheHasLittleToSay) {
  for (const Texts& letters : {Texts{"a"}, {"a", "b", "c"}}) {
    Config()["lessons"].clear();
    SetWords(letters);
    for (int word = 0; word < std::ssize(letters); ++word)
      WordData(word)["normal_json"] = FaceClip("brief", 0.1f);
    Add("PointRightPicAlphabetModule", {{"feedback_positive", Json::array()}});
    Seat(ChildKind::Right);
    Reach();
    const Ref<SceneObject> row = &Part("Found");
    EXPECT_TRUE(PlayUntil([&] { return !row || row->LocalScale().x > 1.5f; }));
    ASSERT_TRUE(row) << "it never grew";
    EXPECT_EQ(row->ChildCount(), 1 + std::ssize(letters));
    EXPECT_EQ(PlayLesson(), "0");
  }
}

TEST_F(LetterGamesTest, ARangeOfLettersKeepsItsRepeatsAndLosesWhatIsNoWord) {
  SetWords({"a", "b", "Cc"});
  WordData(2)["choose_pic"] = "n";
  Add("PointRightPicAlphabetModule", {{"available_pages_range", {"2", "7", "0", "2"}}});
  Seat(ChildKind::Right);
  EXPECT_EQ(Reach().TotalStar, 9);
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_THAT(Reported(E_DATA_TYPE::WordInfo, "Word"), UnorderedElementsAre("a", "Cc", "Cc"));
}

// --- The first letter ---

TEST_F(LetterGamesTest, AWrongFirstLetterFliesHomeAndTheRightOneCompletesTheWord) {
  SetWords({"Éclair", ""});
  Add("SelectCorrectFirstLetterModule");
  AwaitTurn();
  const Ref word = Running()->object->Find("Word")->Get<Text>();
  EXPECT_EQ(word->GetText(), "_clair");
  std::set<std::string> letters;
  for (const LetterTile* tile : AllShown<LetterTile>()) letters.insert(LabelOf(tile));
  EXPECT_EQ(letters.size(), 4u);

  SceneObject& wrong = Showing<LetterTile>("É", false);
  Drag(wrong, *word->object);
  EXPECT_EQ(Heard().back(), "again");
  Play(2);
  EXPECT_LT(glm::length(wrong.LocalPosition()), 0.1f);

  // Chosen during a reminder, and no other reminder cuts her reaction off.
  AwaitClip("Éclair-normal");
  Touch(Showing<LetterTile>("É"));
  AwaitClip("good");
  EXPECT_EQ(word->GetText(), "Éclair");
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_THAT(Heard(), ElementsAre("start", "Éclair-normal", "again", "Éclair-normal", "good",
                                   "Éclair-normal", "end"));
  EXPECT_THAT(Stars(), IsEmpty());
}

TEST_F(LetterGamesTest, SheDoesNotGoOnDoubtingTheRightLetter) {
  SetWords({"cat"});
  Add("SelectCorrectFirstLetterModule");
  AwaitTurn();
  Touch(Showing<LetterTile>("c", false));
  EXPECT_TRUE(Running()->IsTeacherSpeaking());
  Touch(Showing<LetterTile>("c"));
  EXPECT_FALSE(Running()->IsTeacherSpeaking());
  AwaitClip("good");
}

TEST_F(LetterGamesTest, ATileThatAPauseTakesOutOfTheHandWasNotChosen) {
  SetWords({"cat"});
  Add("SelectCorrectFirstLetterModule");
  AwaitTurn();
  const Ref word = Running()->object->Find("Word")->Get<Text>();
  Input& input = Service<Input>();
  input.Press(*ReachablePoint(Showing<LetterTile>("c")));
  Frames();
  for (int pauseAndGoOn = 0; pauseAndGoOn < 2; ++pauseAndGoOn) {
    input.PressKey(Key::Escape);
    Play(1);
  }
  EXPECT_EQ(word->GetText(), "_at");
  Touch(Showing<LetterTile>("c"));
  AwaitClip("good");
  EXPECT_EQ(PlayToExit(), "0");
}

TEST_F(LetterGamesTest, AThumbThatRestsOnALetterChoosesNothingAndStopsNeitherHandNorHelp) {
  SetWords({"cat", "dog", "pig"});
  Add("SelectCorrectFirstLetterModule");
  AwaitTurn();
  const std::string first = WordHeard().substr(0, 1);
  SceneObject& held = Showing<LetterTile>(first, false);
  Input& input = Service<Input>();
  input.Press(*ReachablePoint(held), 1);
  EXPECT_NEAR(SecondsUntil([&] { return std::ranges::count(Heard(), Heard().back()) == 2; }), 4,
              0.3);
  Touch(Showing<LetterTile>(first));
  AwaitClip("good");

  // Nor is it chosen for the next word, when it is let go.
  AwaitTurn();
  const Texts heard = Heard();
  EXPECT_LT(glm::length(held.LocalPosition()), 0.1f);
  input.Release({}, 1);
  Frames(3);
  EXPECT_EQ(Heard(), heard);
  EXPECT_TRUE(desktop::OnOffer().size() == 4);

  // Of two letters that are let go, each is chosen in its turn.
  const std::string second = WordHeard().substr(0, 1);
  const SceneObject* letters[] = {&Showing<LetterTile>(second, false),
                                  &Showing<LetterTile>(second)};
  for (const int finger : {0, 1}) input.Press(*ReachablePoint(*letters[finger]), finger);
  Frames(3);
  for (const int finger : {0, 1}) input.Release(ScreenCenter(*letters[finger]), finger);
  Frames(3);
  EXPECT_EQ(Heard().back(), "again");
  AwaitClip("good");

  AwaitTurn();
  Touch(Showing<LetterTile>(WordHeard().substr(0, 1)));
  EXPECT_EQ(PlayToExit(), "0");
}

TEST_F(LetterGamesTest, NoTileSoundsLikeTheFirstLetter) {
  SetWords(Texts(12, "cat"));
  Add("SelectCorrectFirstLetterModule");
  for (int word = 0; word < 12; ++word) {
    AwaitTurn();
    for (const LetterTile* tile : AllShown<LetterTile>())
      EXPECT_THAT(LabelOf(tile), testing::Not(testing::AnyOf("k", "q", "s")));
    Touch(Showing<LetterTile>("c"));
  }
}

TEST_F(LetterGamesTest, AfterThreeRemindersTheFirstLetterIsChosenForTheChild) {
  SetWords({"cat", "dog"});
  Add("SelectCorrectFirstLetterModule");
  AwaitTurn();
  EXPECT_NEAR(SecondsUntil([] { return desktop::OnOffer().empty(); }), 4 * 4 + 3 * 1, 0.5);
  EXPECT_EQ(PlayToExit(), "0");
  for (const char* clip : {"cat-normal", "dog-normal"})
    EXPECT_EQ(std::ranges::count(Heard(), clip), 1 + 3 + 1);
}

// --- The parts of a word ---

TEST(PhonicsSplitTest, PutsEachPartWhereItSpellsTheWord) {
  const struct {
    std::string name;
    std::vector<std::string> items;  // a star marks a root
    std::string expected;
  } cases[] = {{"unkindly", {"un", "*kind", "ly"}, "un|kind|ly"},
               {"jumping", {"*jump", "ing"}, "|jump|ing"},
               {"Redo", {"*do", "re"}, "re|do|"},
               {"mama", {"*ma", "ma"}, "ma|ma|"},
               {"go", {"g", "o"}, "g||o"},
               {"apple", {"a", "pp", "*le"}, "a|pp|le"},
               {"Jumpingly", {"*jump", "ing", "ly"}, "jump|ing|ly"},
               {"x", {"a", "*b", "*c", "d", "e"}, "a|c|e"}};
  for (const auto& [name, items, expected] : cases) {
    Lecture::Word word;
    word.set_name(name);
    for (const std::string& item : items) {
      Lecture::EtymonItem& added = *word.mutable_etymon_config()->add_items();
      added.set_state(item[0] == '*' ? "root" : "assist");
      added.set_chars(item.substr(item[0] == '*'));
    }
    const auto [left, root, right] = PhonicsSplit::Of(word).parts;
    EXPECT_EQ(left.letters + "|" + root.letters + "|" + right.letters, expected);
  }
}

TEST_F(LetterGamesTest, APartSnapsOnlyIntoItsOwnSlotAndTheChildIsWaitedForWhileAway) {
  SetWords({"jumping", "cat", "undo"});
  GiveParts(0, {"[jump]", "ing"});
  GiveParts(2, {"un", "[do]"});
  WelcomeAfterAbsence();
  Add("PhonicsDragModule",
      {{"command_sentence", Lines({"build"})}, {"session_rule", Lines({"rule"})}});
  AwaitTurn();
  Play(0.6);
  EXPECT_EQ(Running()->TotalStar, 9);
  EXPECT_LT(SlotOf("jump").Position().x, SlotOf("ing").Position().x);

  SceneObject& ing = Showing<PhonicsDragItem>("ing");
  const Vec3 scattered = ing.Position();
  Drag(ing, SlotOf("jump"));
  EXPECT_LT(glm::distance(ing.Position(), scattered), 0.01f);
  Drag(ing, SlotOf("ing"));
  EXPECT_LT(glm::distance(ing.Position(), SlotOf("ing").Position()), 0.01f);

  // No attention check runs during this game, so only the lesson itself can ask for the pause.
  LessonRoom::S().IsToPause = true;
  Play(2);
  EXPECT_THAT(desktop::OnOffer(), IsEmpty());
  InterruptManager::S().FaceHasFindAction();
  InterruptManager::S().ForceQuit();
  AwaitTurn();
  Drag(Showing<PhonicsDragItem>("jump"), SlotOf("jump"));
  AwaitClip("good");
  EXPECT_NEAR(SecondsUntil([] { return !desktop::OnOffer().empty(); }), 10, 0.3);

  Seat(ChildKind::Right);
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_THAT(Reported(E_DATA_TYPE::WordInfo, "Word"), ElementsAre("jumping", "undo"));
  EXPECT_THAT(Heard(),
              ElementsAre("start", "build", "part-ing", "part-ing", "welcome", "rule",
                          "jumping-normal", "part-jump", "jumping-normal", "good",
                          StartsWith("part-"), StartsWith("part-"), "undo-normal", "good", "end"));
}

TEST_F(LetterGamesTest, EqualPartsChangePlaces) {
  SetWords({"banana"});
  GiveParts(0, {"ba", "[na]", "na"});
  Add("PhonicsDragModule");
  AwaitTurn();
  Play(0.6);
  std::vector<PhonicsDragItem*> parts = AllShown<PhonicsDragItem>();
  std::ranges::sort(parts, {}, &PhonicsDragItem::Index);
  const auto drag = [&](int part, int slot) {
    Drag(*parts[part]->object, *parts[slot]->TargetRect);
  };
  drag(2, 0);
  EXPECT_TRUE(parts[0]->IsLoose() && parts[2]->IsLoose());
  const Vec3 loose = parts[1]->object->Position();
  drag(2, 1);
  EXPECT_FALSE(parts[1]->IsLoose());
  EXPECT_EQ(parts[2]->object->Position(), loose);  // where the other lay
  drag(2, 2);
  drag(0, 0);
  AwaitClip("good");
}

TEST_F(LetterGamesTest, TheMascotPaintsAllTheWhileWithTheBrushOnThePicture) {
  SetWords({"undo"});
  GiveParts(0, {"un", "[do]"});
  Add("PhonicsDragModule");
  for (const char* part : {"un", "do"}) {
    AwaitTurn();
    Drag(Showing<PhonicsDragItem>(part), SlotOf(part));
  }
  AwaitClip("good");
  const SceneObject& brush = Part("Brush");
  const BrushStrokes& strokes = *Running()->object->FindBelow<BrushStrokes>();
  for (const float share : {0.2f, 0.5f, 0.8f}) {
    EXPECT_TRUE(PlayUntil([&] { return strokes.Share >= share; }, 3.1));
    EXPECT_NEAR(strokes.Share, share, 0.01f);
    const Vec3 tip = brush.ToWorld({0, brush.Size().y, 0});
    EXPECT_LT(glm::distance(tip, strokes.object->ToWorld(Vec3(strokes.Tip(), 0))), 0.1f);
  }
  Play(2.2);
  EXPECT_EQ(strokes.Share, 1);
  EXPECT_FALSE(brush.IsShown());
}

TEST_F(LetterGamesTest, NoScatteredPartHidesASlotThePictureOrAnotherPart) {
  SetWords(Texts(6, "unkindly"));
  for (int word = 0; word < 6; ++word) GiveParts(word, {"un", "[kind]", "ly"});
  Add("PhonicsDragModule");
  const Texts parts{"un", "kind", "ly"};
  for (int word = 0; word < 6; ++word) {
    AwaitTurn();
    Play(0.6);
    for (const PhonicsDragItem* loose : AllShown<PhonicsDragItem>()) {
      const SceneObject& easel = Part("Easel");
      EXPECT_GT(std::abs(easel.ToLocal(loose->object->Position()).x), easel.Size().x / 2);
      for (const std::string& part : parts) {
        const SceneObject& slot = SlotOf(part);
        const Vec2 reach = slot.Size() * Vec2(0.5f, 1);
        EXPECT_FALSE((Rect{-reach, reach}).Contains(slot.ToLocal(loose->object->Position())));
      }
      for (const PhonicsDragItem* other : AllShown<PhonicsDragItem>()) {
        const Vec2 apart = glm::abs(loose->object->Position() - other->object->Position());
        const Vec2 sizes = loose->object->Size() + other->object->Size();
        const Vec2 reach = sizes * Vec2(loose->object->WorldScale()) / 2.0f;
        EXPECT_TRUE(loose == other || apart.x >= reach.x || apart.y >= reach.y);
      }
    }
    for (const std::string& part : parts) Drag(Showing<PhonicsDragItem>(part), SlotOf(part));
  }
}

// --- The thief ---

TEST_F(LetterGamesTest, AWheelFitsOnlyItsLetterAndEveryDropOnTheCarIsReported) {
  SetWords({"A", "cat", "b"});
  Add("CatchingThiefGameModule");
  AwaitTurn();
  SceneObject& wheel = Showing<LetterTile>("A");
  const Vec3 rest = wheel.Position();
  Drag(wheel, *Running()->object->Find("Cloud1"));
  Drag(wheel, Showing<LetterPlace>("b"));
  EXPECT_THAT(Heard(), ElementsAre("start", "A-slow"));  // she had not finished
  Play(1);
  EXPECT_LT(glm::distance(wheel.Position(), rest), 0.01f);

  Drag(wheel, Showing<LetterPlace>("A"));
  Drag(Showing<LetterTile>("b"), Showing<LetterPlace>("b"));
  AwaitClip("good");
  EXPECT_THAT(Heard(), ElementsAre("start", "A-slow", "A-slow", "A-normal", "b-normal", "good"));
  EXPECT_THAT(Choices(E_DATA_TYPE::Alphabet), ElementsAre("A>b", "A>A", "b>b"));

  Seat(ChildKind::Right);
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_EQ(Reports(E_DATA_TYPE::Alphabet).size(), 5u);
  EXPECT_THAT(Reported(E_DATA_TYPE::PageStart, "Page"), ElementsAre("0", "1"));
}

TEST_F(LetterGamesTest, AWheelComesToRestWithinReachThoughTheScreenIsTurnedOnItsWay) {
  SetWords({"a", "b"});
  Add("CatchingThiefGameModule");
  const glm::ivec2 shape = stage->ScreenSize();
  const auto turnBackOnTheWay = [&] {
    Play(0.2);
    stage->SetScreenSize(shape);
    Play(1);
    for (const LetterTile* wheel : AllShown<LetterTile>())
      EXPECT_TRUE(ReachablePoint(*wheel->object)) << wheel->text->GetText();
  };
  Reach();
  stage->SetScreenSize({shape.y, shape.x});
  ASSERT_TRUE(PlayUntil([] { return !AllShown<LetterTile>().empty(); }));
  turnBackOnTheWay();

  AwaitTurn();
  stage->SetScreenSize({shape.y, shape.x});
  Play(0.5);
  Drag(Showing<LetterTile>("a"), Showing<LetterPlace>("b"));
  turnBackOnTheWay();
}

TEST_F(LetterGamesTest, ASingleLetterIsOnBothWheels) {
  SetWords({"cat", "x"});
  Add("CatchingThiefGameModule");
  Seat(ChildKind::Wrong);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Choices(E_DATA_TYPE::Alphabet), Texts(4, "x>x"));
}

TEST_F(LetterGamesTest, EqualLettersFitEachOthersPlacesButACapitalIsNoSmallLetter) {
  for (const auto& [letters, fits] : {std::pair{Texts{"a", "a"}, true}, {Texts{"a", "A"}, false}}) {
    Restart(DefaultOptions());
    Config()["lessons"] = Json::array();
    SetWords(letters);
    Add("CatchingThiefGameModule");
    StartLesson();
    AwaitTurn();
    const LetterTile& wheel = *AllShown<LetterTile>()[0];
    for (const LetterPlace* place : AllShown<LetterPlace>())
      if (place->TheIndex != wheel.Index) Drag(*wheel.object, *place->object);
    Play(1);
    EXPECT_EQ(wheel.CanDrag, !fits) << letters[1];
  }
}

TEST_F(LetterGamesTest, SkippedDuringAChaseSirenAndEngineFallSilent) {
  SetWords({"a", "b", "c"});
  Add("CatchingThiefGameModule");
  Add("SelectCorrectFirstLetterModule");
  const auto loops = [] {
    return std::ranges::count_if(
        AudioManager::S().object->FindAllBelow<AudioSource>(), [](const AudioSource* source) {
          return source->IsPlaying() && source->loop && source != &AudioManager::S().Music();
        });
  };
  Reach();
  ASSERT_TRUE(PlayUntil([&] { return loops() == 2; }));
  LessonManager::S().NextModule();
  Play(2);
  EXPECT_EQ(loops(), 0);
}

TEST_F(LetterGamesTest, ALetterThatIsOverItsPlaceWhenTheFocusGoesCountsAsPlaced) {
  SetWords({"b"});
  GiveLetterWord(0, "bus");
  GiveParts(0, {"[b]"});
  Add("CatchingThiefGameModule");
  Add("CaterpillarGameModule");
  Add("PhonicsDragModule");
  const auto carry = [this] {
    AwaitTurn();
    const Answers::Move move = desktop::OnOffer().front();
    Service<Input>().Press(*ReachablePoint(*move.object));
    Frames();
    Service<Input>().Move(ScreenCenter(*move.onto));
    Frames();
    stage->focusChanged(false);
    Frames();
    stage->focusChanged(true);
  };
  for (int wheel = 0; wheel < 4; ++wheel) carry();
  ASSERT_EQ(Choices(E_DATA_TYPE::Alphabet), Texts(4, "b>b"));
  AwaitClip("end");
  carry();
  AwaitClip("say-bus");
  AwaitTurn();
  Touch(*desktop::OnOffer().front().object);  // the pupa
  AwaitClip("end");
  Play(1);
  carry();
  AwaitClip("b-normal");
}

// --- The caterpillar ---

TEST_F(LetterGamesTest, TheCaterpillarPlaysEveryLetterWordInTheOrderOfTheDocument) {
  SetWords({"b", "c", "A"});
  for (const char* word : {"bus", "", "bat"}) GiveLetterWord(0, word);
  GiveLetterWord(2, "Alligators");
  Add("CaterpillarGameModule");
  AwaitTurn();
  EXPECT_EQ(AllShown<GameLead>().size(), 1u);
  SceneObject& tile = *AllShown<LetterTile>().at(0)->object;
  const Vec3 ground = tile.Position();
  Drag(tile, *Running()->object->Find("Segment2"));
  EXPECT_LT(glm::distance(tile.Position(), ground), 0.01f);
  Drag(tile, *AllShown<LetterPlace>().at(0)->object);

  // The pupa waits for its tap.
  Play(40);
  EXPECT_THAT(Heard(), ElementsAre("start", "b-slow", "say-bus"));
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_THAT(Heard(), ElementsAre("start", "b-slow", "say-bus", "b-slow", "say-bat", "A-slow",
                                   "say-Alligators", "end"));
  EXPECT_THAT(Reported(E_DATA_TYPE::Caterpillar, "TargetWord"),
              ElementsAre("<color=#ffe66b>b</color>", "<color=#ffffff>b</color>",
                          "<color=#ffffff>A</color>"));
  EXPECT_THAT(Reported(E_DATA_TYPE::PageStart, "Page"), ElementsAre("0", "1", "2", "3"));
  EXPECT_EQ(Prefs().GetInt("GameLead_Caterpillar"), 1);
}

TEST_F(LetterGamesTest, ALongWordHasAllItsLettersOnTheLeafAndTheNextOneItsFullSize) {
  SetWords({"g"});
  for (const char* word : {"go", "grandmother's hat", "gum"}) GiveLetterWord(0, word);
  Add("CaterpillarGameModule");
  std::vector<float> sizes;
  for (const size_t letters : {2, 17, 3}) {
    SCOPED_TRACE(letters);
    AwaitTurn();
    const SceneObject& leaf = *Running()->object->Find("Leaf");
    SceneObject& place = *AllShown<LetterPlace>().at(0)->object;
    size_t segments = 0;
    for (const SceneObject* part : place.Parent()->Children()) {
      if (!part->IsShown()) continue;
      EXPECT_LT(std::abs(leaf.ToLocal(part->Position()).x), leaf.Size().x / 2) << part->name;
      ++segments;
    }
    EXPECT_EQ(segments, letters + 1);  // and the head
    sizes.push_back(glm::distance(place.ToWorld({1, 0, 0}), place.Position()));
    Drag(*AllShown<LetterTile>().at(0)->object, place);
    AwaitTurn();
    // Its head keeps the colour of its body.
    const auto head = Running()->object->Find("Head")->Get<SkeletonView>();
    EXPECT_EQ(head->Animation(), letters == 2 ? "tou2" : "tou2_Blue");
    EXPECT_TRUE(head->Has(head->Animation()));
    Touch(*Running()->object->Find("Pupa"));
  }
  EXPECT_LT(sizes[1] / sizes[0], 0.6);
  EXPECT_NEAR(sizes[2] / sizes[0], 1, 0.05);  // it breathes
}

}  // namespace
}  // namespace nimbra
