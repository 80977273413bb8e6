/*
 * Runs scripted lessons against small test modules and checks what a lesson module says, when its
 * turns and sentences end, which words and pages it picks, and how it behaves when the child
 * leaves. A test usually writes the lesson data first, then adds a module and reaches it, because
 * the module is built from that data. Play, PlayUntil and SecondsUntil then move the time, and
 * Said, Heard, Reports and Logged tell what came of it. Lesson-wide objects such as the room, the
 * herald, the stars and the recorder are shared by the modules of a lesson, so several tests check
 * that one module or round leaves nothing behind for the next.
 */
#include "engine/draw/Image.h"
#include "engine/io/Files.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/CaptureImages.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/lesson/show/Applause.h"
#include "nimbra/lesson/show/Herald.h"
#include "nimbra/lesson/show/LearntCard.h"
#include "nimbra/lesson/show/PlaysIn.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/brain/EvalInput.h"
#include "tests/nimbra/lesson/Puppet.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

class LessonModuleTest : public LessonTest {
 protected:
  // The module types are defined before a test body runs, since AddModule refers to them by name.
  LessonModuleTest() {
    Define<Puppet>();
    Define<Giver>();
  }

  // The content becomes the module's message, so all data it depends on has to be written before
  // this call. The reference is good as long as the module lives; a test that goes on to the next
  // module holds a Ref instead, which turns null when the module is gone.
  Puppet& PuppetWith(Json content) {
    AddModule("Puppet", std::move(content));
    return Reach<Puppet>();
  }
};

// --- Turns and sentences ---

TEST_F(LessonModuleTest, EveryTurnEndsOnceAlsoWithNothingToSay) {
  // The second argument sets the length of the lines in seconds. The clip of "broken" cannot be
  // read, and "name" asks for a recording of the child's name that this learner does not have, so
  // both have nothing to play.
  Lines({"long", "broken", "name"}, 2);
  Config()["animojis"]["broken"]["facetracking"] = Publish("faces/garbage.bytes", "\xff\xff\xff");
  Config()["animojis"]["name"]["mode"] = "call_name";
  Puppet& puppet = PuppetWith({{"empty", Json::array()}});

  // Each case starts a turn and gives the length it must announce. Unknown ids, empty lists and
  // missing lists still last 0.1 seconds, and the unreadable clip lasts 0, yet a caller that waits
  // for the end must get one from each of them.
  const std::pair<std::function<Turn()>, float> cases[] = {
      {[&] { return puppet.SetTeacherAnimojiByID("long"); }, 2},
      {[&] { return puppet.SetTeacherAnimojiByID("broken"); }, 0},
      {[&] { return puppet.SetTeacherAnimojiByID("name"); }, 0.1f},
      {[&] { return puppet.SetTeacherAnimojiByID("unknown"); }, 0.1f},
      {[&] { return puppet.SetTeacherAnimoji("empty"); }, 0.1f},
      {[&] { return puppet.SetTeacherAnimoji("missing"); }, 0.1f},
      {[&] { return puppet.React(); }, 0.1f},
  };
  // The end may not come inside the starting call, even at 0 seconds, or a caller would be told of
  // it before it holds the Turn. Playing 3 seconds more, longer than the longest turn of 2, would
  // bring a second end to light.
  for (const auto& [start, seconds] : cases) {
    puppet.turnEnds = 0;
    const Turn turn = start();
    EXPECT_FLOAT_EQ(turn.seconds, seconds);
    EXPECT_EQ(puppet.turnEnds, 0);
    EXPECT_NEAR(SecondsUntil([&] { return turn.Completed(); }), seconds, 0.11);
    Play(3);
    EXPECT_EQ(puppet.turnEnds, 1) << seconds;
  }
}

TEST_F(LessonModuleTest, SheCallsTheChildByItsNameInAVoiceLikeHers) {
  Lines({"name"});
  Config()["animojis"]["name"]["mode"] = "call_name";
  Json naming = {{"status", "ready"}};
  // The two clips differ in length, so the seconds of a turn tell which speaker was chosen: 2 for
  // the woman, 3 for the man.
  for (const auto& [speaker, seconds] : {std::pair("woman", 2), {"man", 3}})
    naming[Format("{0}_audio", speaker)] = {{"facetracking", FaceClip(speaker, seconds)},
                                            {"audio", Voice(speaker)}};
  // The learner's record names this file by its JsonPath, relative to the cache folder. Both are
  // in place before the module is built.
  WriteFile(CacheFolder() / "name.json", WriteJson(naming));
  Json record = *ParseJson(standIn->userRecord);
  record["JsonPath"] = "name.json";
  standIn->userRecord = WriteJson(record);

  Puppet& puppet = PuppetWith({});
  EXPECT_EQ(puppet.SetTeacherAnimojiByID("name").seconds, 2);
  // The teacher changes while the module lives, and the next call must already use the other
  // voice: it is chosen by call, not once by module.
  LessonRoom::S().LessonTeacher->TeacherMode = TEACHER_MODE::Corvan;
  EXPECT_EQ(puppet.SetTeacherAnimojiByID("name").seconds, 3);
  EXPECT_EQ(Heard(), (Texts{"woman", "man"}));
}

TEST_F(LessonModuleTest, OnlyTheTurnOfThePresentStepMovesTheModule) {
  Lines({"a", "b"});
  Puppet& puppet = PuppetWith({});

  // A new utterance ends the turn before it, and StopTeacherAnimoji ends the running one. Both
  // turns count as ended but not as completed, and neither may call the module's own end.
  const Turn replaced = puppet.SetTeacherAnimojiByID("a");
  const Turn stopped = puppet.SetTeacherAnimojiByID("b");
  LessonRoom::S().StopTeacherAnimoji();
  Play(2);
  EXPECT_TRUE(replaced.Ended() && !replaced.Completed());
  EXPECT_TRUE(stopped.Ended() && !stopped.Completed());

  // IfAway begins a new step while "a" is still speaking. The turn completes for whoever holds it,
  // but the module is not moved, because the end belongs to the step before.
  const Turn ofAnEarlierStep = puppet.SetTeacherAnimojiByID("a");
  puppet.IfAway({});
  Play(2);
  EXPECT_TRUE(ofAnEarlierStep.Completed());

  // SkipAnimojiFinish swallows the end of the running turn. The count is still 0 after all four
  // turns so far.
  puppet.SetTeacherAnimojiByID("a");
  puppet.SkipAnimojiFinish = true;
  Play(2);
  EXPECT_EQ(puppet.turnEnds, 0);

  // The flag is not reset here, yet this turn's end is counted, so it holds for one turn. Stopping
  // the module's routines does not take the end away either.
  puppet.SetTeacherAnimojiByID("a");
  puppet.StopAllRoutines();
  Play(2);
  EXPECT_EQ(puppet.turnEnds, 1);
}

TEST_F(LessonModuleTest, ALateEndNeverReachesTheNextModule) {
  Lines({"long"}, 4);
  AddModule("Puppet");
  AddModule("Puppet");
  // A Ref, because the module is destroyed during the test and its end is awaited by the Ref
  // turning null.
  const Ref<Puppet> first = &Reach<Puppet>();
  first->SetTeacherAnimojiByID("long");
  LessonManager::S().NextModule();
  ASSERT_TRUE(PlayUntil([&] { return !first; }));
  Puppet& second = Reach<Puppet>();
  // Five seconds outlast the line of 4 that the first module began, so its end would have fallen
  // into the life of the second.
  Play(5);
  EXPECT_EQ(second.turnEnds, 0);
}

TEST_F(LessonModuleTest, EachWayToSayAThingComesOnceBeforeAnyRepeats) {
  Puppet& puppet = PuppetWith({{"praise", Lines({"a", "b", "c"})}});
  // Six draws from three lines make two full rounds. Within a round the order is free, but each
  // half must hold three different lines; a plain random choice would soon break that.
  for (int i = 0; i < 6; ++i) puppet.SetTeacherAnimoji("praise");
  const Texts said = Said();
  ASSERT_EQ(said.size(), 6u);
  EXPECT_EQ(std::set(said.begin(), said.begin() + 3).size(), 3u);
  EXPECT_EQ(std::set(said.begin() + 3, said.end()).size(), 3u);
  EXPECT_EQ(Reports(E_DATA_TYPE::TeacherFeedback).size(), 6u);
}

TEST_F(LessonModuleTest, ASentenceSpeaksItsUtterancesAndEndsAfterItsGaps) {
  const Json both = Lines({"a", "b"});
  Puppet& puppet = PuppetWith({{"rule", both},
                               {"empty", Json::array()},
                               {"varied", Lines({"plain"})},
                               {"varied_array", Json::array({Lines({"variant"})})}});
  struct Case {
    std::function<void()> start;
    Texts said;
    double seconds;
  };
  // One line lasts a second and a sentence adds 0.2, so two lines give 2 + 0.2 = 2.2, one gives
  // 1.2 and an empty list 0.2. A missing list adds nothing. SentenceByJsonData takes 3 for the
  // same two lines. Asking for "b" twice says it once, and a list under the name with "_array"
  // wins over the plain one.
  const Case cases[] = {
      {[&] { puppet.Sentence("rule"); }, {"a", "b"}, 2.2},
      {[&] {
         puppet.Sentence("rule", {"b", "b"});
       },
       {"b"},
       1.2},
      {[&] { puppet.Sentence("varied"); }, {"variant"}, 1.2},
      {[&] { puppet.Sentence("empty"); }, {}, 0.2},
      {[&] { puppet.Sentence("missing"); }, {}, 0},
      {[&] { puppet.StartRoutine(puppet.CoroutineSentence("rule")); }, {"a", "b"}, 2.2},
      {[&] { puppet.SentenceByJsonData(both); }, {"a", "b"}, 3},
  };
  // The log and the count start afresh for each case. Even the sentence of 0 seconds must not end
  // inside the call, so that the caller can first get ready for the end.
  for (const Case& sentence : cases) {
    log.clear();
    puppet.sentenceEnds = 0;
    sentence.start();
    EXPECT_EQ(puppet.sentenceEnds, 0) << "it ended inside the call";
    EXPECT_NEAR(SecondsUntil([&] { return puppet.sentenceEnds == 1; }), sentence.seconds, 0.11);
    EXPECT_EQ(Said(), sentence.said);
  }
}

TEST_F(LessonModuleTest, AListOfTheMessageIsPlayedByItsMembersName) {
  Puppet& puppet = PuppetWith({{"feedback_asking_again", Lines({"again"})}});
  // The member's name is matched to the snake case key of the message: FeedbackAskingAgain finds
  // "feedback_asking_again". A name that cannot be played, such as SessionName, throws instead of
  // passing in silence.
  ModuleBuilder::Play(*puppet.ModuleData, "FeedbackAskingAgain", puppet);
  EXPECT_EQ(Said(), Texts{"again"});
  EXPECT_THROW(ModuleBuilder::Play(*puppet.ModuleData, "SessionName", puppet), std::logic_error);
}

// --- Its life ---

TEST_F(LessonModuleTest, TheIconLeavesAndTheContentComesBeforeTheStory) {
  BuiltIn().Define("Texture/OpenImage/Any.png", *BuiltIn().Read("Kit/Art/Star.png"));
  BuiltIn().Define("LessonModule/Giver.xml", R"(<Object anchor="fill">
      <Giver ContentGO="Content" IconImageName="Any"/><Object name="Content"/></Object>)");
  AddModule("Giver", {{"start_sentence", Lines({"hello"})}, {"end_sentence", Lines({"bye"})}});
  Giver& giver = Reach<Giver>();
  const SceneObject* icon = giver.object->Find("Icon");
  ASSERT_NE(icon, nullptr);
  EXPECT_FALSE(giver.ContentGO->IsActive());
  EXPECT_EQ(DefaultEase(), Ease::InOutSine);

  // The content stays hidden until the icon has gone, at about 2.2 seconds. The start sentence
  // takes one second more, then the story gives its three stars, and by then the content rests in
  // the middle.
  EXPECT_NEAR(SecondsUntil([&] { return giver.ContentGO->IsActive(); }), 2.2, 0.15);
  EXPECT_FALSE(icon->IsActive());
  EXPECT_NEAR(SecondsUntil([] { return LessonStars::S().GotStar == 3; }), 1, 0.1);
  EXPECT_NEAR(giver.ContentGO->LocalPosition().x, 0, 0.1);
  EXPECT_EQ(Said(), (Texts{"hello", "bye"}));
}

// He shows the way until there is something to see, and is never there twice.
TEST_F(LessonModuleTest, TheMascotFillsTheTimeBeforeTheContent) {
  BuiltIn().Define("Texture/OpenImage/Any.png", *BuiltIn().Read("Kit/Art/Star.png"));
  // The layout is defined anew between modules. A module that is already built keeps its objects,
  // and the next one is built from the latest definition, so each change has to come before the
  // old module goes.
  const auto define = [](const std::string& cast) {
    BuiltIn().Define("LessonModule/Giver.xml", R"(<Object anchor="fill">
        <Giver ContentGO="Content" IconImageName="Any"/>)" +
                                                   cast + R"(<Object name="Content">
        <Image name="Late" size="400,400" active="false"/></Object></Object>)");
  };
  define("");
  const Json longLine = Lines({"long"}, 4);
  for (int i = 0; i < 2; ++i)
    AddModule("Giver", {{"start_sentence", longLine}, {"end_sentence", longLine}});

  const Ref<Giver> first = &Reach<Giver>();
  // The herald belongs to the lesson and not to a module, so this pointer holds while modules come
  // and go.
  const SceneObject* herald = Herald::OfLesson().object;
  ASSERT_TRUE(PlayUntil([&] { return first->CurrentStep == 2; }));
  EXPECT_TRUE(herald->IsActive()) << "the content is still empty";
  // An inactive picture does not count as something to see. Step 2 is reached with the herald
  // still there, and he leaves soon after the picture is shown.
  first->object->Find("Late")->SetActive(true);
  EXPECT_LT(SecondsUntil([&] { return !herald->IsActive(); }), 1.2);

  define(R"(<SkeletonView name="Zibbo" skeleton="Mascot/Zibbo"/>)");
  ASSERT_TRUE(PlayUntil([&] { return !first; }));
  EXPECT_TRUE(herald->IsActive()) << "between two modules";
  const Giver& second = Reach<Giver>();
  EXPECT_LT(SecondsUntil([&] { return !herald->IsActive(); }), 1.2);
  // This content has a Zibbo of its own, so the herald leaves while the module is still at its
  // first step.
  EXPECT_EQ(second.CurrentStep, 1);
}

TEST_F(LessonModuleTest, TheCheeringMascotLooksOverTheLowerEdgeAsHighOnEveryScreen) {
  SceneObject& module = *PuppetWith({}).object;
  Screen(R"(<MascotSpot anchor="0.5,0" at="0,-108" scale="0.62"/>)", &module);
  for (const float height : {1080, 1440}) {
    module.SetSize({1440, height});
    Applaud(&module, {});
    SceneObject* applause = module.Children().back();
    // The local position counts from the middle, so half the height is added to measure from the
    // lower edge. At 1080 the stage lies at -648, at 1440 at -828, and both give -108, the height
    // of the spot.
    EXPECT_NEAR(applause->Find("Stage")->LocalPosition().y + height / 2, -108, 0.1) << height;
    applause->Destroy();
  }
}

// What she has named, each once and in order; not over something that is still to be seen.
TEST_F(LessonModuleTest, WhatWasLearntHangsOnABareWall) {
  SetWords({"cat", "dog", "3", "I"});
  Puppet& puppet = PuppetWith({});
  // Word 1 is said twice but hangs once, at the place where it was first named: dog, cat, 3, I.
  for (const int word : {1, 0, 1, 2, 3}) puppet.SayWord(word);
  SceneObject& module = *puppet.object;
  module.SetSize({1440, 1080});
  // Hangs what was learnt and returns the texts on show. They are copied out before the applause
  // is destroyed, as the Text objects go with it, and the next call then starts from the bare
  // module again.
  const auto hung = [&] {
    Applaud(&module, puppet.Named());
    Play(2);
    SceneObject* applause = module.Children().back();
    Texts words;
    for (const Text* text : applause->FindAllBelow<Text>(Among::Shown))
      words.push_back(text->GetText());
    applause->Destroy();
    return words;
  };
  EXPECT_EQ(hung(), (Texts{"dog", "cat", "3", ""})) << "a letter is its own picture";

  // The board gets an image to be visible. At 900 by 700 in a module of 1440 by 1080 it covers
  // much of the wall, so no card may hang over it.
  SceneObject::Make("Board", &module)->SetSize({900, 700});
  module.Find("Board")->Add<Image>();
  EXPECT_EQ(hung(), Texts{});
}

TEST_F(LessonModuleTest, WhatWasLearntBowsOnAStageAndFliesAwayOutdoors) {
  // The first word has a cut-out picture, so its card needs no paper. The second keeps its paper.
  WordData(0)["pic_cartoon_select"] = Picture("cat-cut-out");
  Puppet& puppet = PuppetWith({});
  for (const int word : {0, 1}) puppet.SayWord(word);
  SceneObject& module = *puppet.object;
  module.SetSize({1440, 1080});
  Screen("<Cast/>", &module);
  Applaud(&module, puppet.Named());
  Play(2);
  const auto cards = AllShown<LearntCard>();
  ASSERT_EQ(cards.size(), 2);
  EXPECT_FALSE(cards[0]->Paper->Enabled());
  EXPECT_TRUE(cards[1]->Paper->Enabled()) << "its only picture has a background";
  for (SceneObject* part : module.Children()) part->Destroy();

  Screen(R"(<LessonModule.Parts.Garland at="0,400" flies="true"/>)", &module);
  Applaud(&module, puppet.Named());
  // The upper edge lies at 540, half of 1080, measured from the middle. On an empty list this
  // would be true, so the count of two cards is checked first, and a later false means that a card
  // is still shown above the edge.
  const auto areInView = [&] {
    return std::ranges::all_of(AllShown<LearntCard>(), [&](const LearntCard* card) {
      return module.ToLocal(card->object->Position()).y < 540;
    });
  };
  Play(2.5);
  EXPECT_EQ(AllShown<LearntCard>().size(), 2);
  EXPECT_TRUE(areInView());
  Play(3);
  EXPECT_FALSE(areInView());
}

// The title leaves for a second; he comes down with it, to the place's own floor.
TEST_F(LessonModuleTest, TheMascotIsGoneBeforeHePlaysInTheModule) {
  BuiltIn().Define("Texture/OpenImage/Any.png", *BuiltIn().Read("Kit/Art/Star.png"));
  const auto define = [](const std::string& content) {
    BuiltIn().Define("LessonModule/Giver.xml", R"(<Object anchor="fill">
        <Giver ContentGO="Content" IconImageName="Any"/>
        <PlaysIn Place="Kit/Art/Star" Floor="0.4"/>
        <Object name="Content">)" + content + "</Object></Object>");
  };
  define("");
  const Json longLine = Lines({"long"}, 6);
  for (int i = 0; i < 3; ++i)
    AddModule("Giver", {{"start_sentence", longLine}, {"end_sentence", longLine}});

  const Ref<Giver> empty = &Reach<Giver>();
  SceneObject* herald = Herald::OfLesson().object;
  const SceneObject* body = herald->Find("Body");
  // How high his feet are above the floor. They are taken to be 126 below the body's origin, and
  // the floor lies at 0.4 of the height from the lower edge. For a herald 1080 high the floor is
  // at 432, so a body at y = 18 gives 18 - 126 + 540 - 432 = 0.
  const auto aboveFloor = [&] {
    const float feet = body->LocalPosition().y - 126 + herald->Size().y / 2;
    return feet - 0.4f * herald->Size().y;
  };
  ASSERT_TRUE(PlayUntil([&] { return aboveFloor() > 100; })) << "he plays on the title";
  ASSERT_TRUE(PlayUntil([&] { return empty->ContentGO->IsActive(); }));
  EXPECT_TRUE(herald->IsActive());
  EXPECT_NEAR(aboveFloor(), 0, 1);
  // The middle is 0 and the left edge is minus half the width, so he stands in the outer left
  // quarter.
  EXPECT_LT(body->LocalPosition().x, -herald->Size().x / 4) << "out of the way";

  define(R"(<SkeletonView name="Zibbo" skeleton="Mascot/Zibbo"/>)");
  ASSERT_TRUE(PlayUntil([&] { return !empty; }));
  const Ref<Giver> played = &Reach<Giver>();
  ASSERT_TRUE(PlayUntil([&] { return aboveFloor() > 100; }));
  ASSERT_TRUE(PlayUntil([&] { return played->ContentGO->IsActive(); }));
  // The content brings its own Zibbo in view, so the herald must be gone by the moment it appears,
  // or there would be two.
  EXPECT_FALSE(herald->IsActive());

  // At x = 5000 the double is far outside the view and does not count yet. Once he is moved to the
  // middle, the herald has 0.4 seconds to leave.
  define(R"(<SkeletonView name="Zibbo" at="5000,0" skeleton="Mascot/Zibbo"/>)");
  ASSERT_TRUE(PlayUntil([&] { return !played; }));
  Giver& later = Reach<Giver>();
  ASSERT_TRUE(PlayUntil([&] { return later.CurrentStep == 2; }));
  EXPECT_TRUE(herald->IsActive()) << "his double is still far away";
  later.ContentGO->Find("Zibbo")->SetLocalPosition(Vec3(0));
  EXPECT_LT(SecondsUntil([&] { return !herald->IsActive(); }), 0.4);
}

TEST_F(LessonModuleTest, TheMascotSpeaksFiveTimesInAModule) {
  Puppet& puppet = PuppetWith({});
  int times = 0;
  // Asking is what uses up a turn to speak: nothing is said here, and still the sixth to eighth
  // calls are refused.
  for (int i = 0; i < 8; ++i) times += puppet.CanZibboSpeak();
  EXPECT_EQ(times, 5);
}

// --- Words and pages ---

TEST_F(LessonModuleTest, WordsAreChosenByStudyState) {
  using enum LessonModule::StudyWordState;
  Config()["words"]["0"]["study_state"] = "studied";
  Config()["words"]["2"].erase("study_state");
  Puppet& puppet = PuppetWith({});

  // The cases share one puppet and depend on their order. The first empty list gives all words,
  // the third case repeats the choice of the second. Words follow the order of the states asked
  // for, so Today and Studied give 1 before 0. Today with All names word 1 twice, while Today with
  // OtherAll names each word once.
  const std::pair<std::vector<LessonModule::StudyWordState>, std::vector<int>> cases[] = {
      {{}, {0, 1, 2}},      {{Today, Studied}, {1, 0}},   {{}, {1, 0}},
      {{OtherAll}, {0, 2}}, {{Today, All}, {1, 0, 1, 2}}, {{Today, OtherAll}, {0, 1, 2}},
  };
  for (const auto& [states, words] : cases)
    EXPECT_EQ(puppet.GetCurrentStateWordsIndex(states), words);
  EXPECT_EQ(Logged("The ClassModule _Puppet_ StudyState is Error"), 1);
}

TEST_F(LessonModuleTest, PagesThatAreNoNumbersAreSkipped) {
  Puppet& puppet = PuppetWith({{"available_pages_range", {"3", 1, "two", 3}}});
  puppet.LoadAvailablePagesRangeUnSort();
  // The unsorted list keeps order and repeats, and takes numbers also as text; "two" is dropped.
  // The other loader replaces the list with a sorted one without repeats.
  EXPECT_EQ(puppet.AvailablePages, (std::vector{3, 1, 3}));
  puppet.LoadAvailablePagesRange();
  EXPECT_EQ(puppet.AvailablePages, (std::vector{1, 3}));

  // The two numbers are the largest and the smallest size. A short text gets 60, a very long one
  // stops at 30, and 48 characters fall in between.
  EXPECT_EQ(puppet.CalculateTextFontSize(std::string(48, 'x'), 60, 30), 45);
  EXPECT_EQ(puppet.CalculateTextFontSize("short", 60, 30), 60);
  EXPECT_EQ(puppet.CalculateTextFontSize(std::string(200, 'x'), 60, 30), 30);
}

TEST_F(LessonModuleTest, ARangeThatIsAbsentOrEmptyMeansAllPages) {
  Puppet& puppet = PuppetWith({{"available_pages_range", {"2", "7", "0", "-1"}}});
  puppet.LoadAvailablePagesRangeUnSort();
  // 7 and -1 are no pages of this book and are logged one by one. Page 0 is accepted when it is
  // named, though it is not among the pages meant by "all" below.
  EXPECT_EQ(puppet.AvailableBookPages(), (std::vector{2, 0}));
  EXPECT_EQ(Logged("which is no page"), 2);

  // The message still holds a range, so an emptied list stays empty. It is a range that is null,
  // an empty text, an empty array or absent that opens all pages.
  puppet.AvailablePages.clear();
  EXPECT_EQ(puppet.AvailableBookPages(), std::vector<int>{});
  for (const Json& none : {Json(), Json(""), Json::array()}) {
    puppet.CurrentJsonData["available_pages_range"] = none;
    EXPECT_EQ(puppet.AvailableBookPages(), (std::vector{1, 2}));
  }
  puppet.CurrentJsonData.erase("available_pages_range");
  EXPECT_EQ(puppet.AvailableBookPages(), (std::vector{1, 2}));
}

TEST_F(LessonModuleTest, SheIsQuietOnlyWhenTheClipThatReplacedHersIsOver) {
  Lines({"second"});
  PageData(1)["read_proto"] = FaceClip("page1-proto", 2);
  Config()["animojis"]["second"]["facetracking_proto"] = FaceClip("second-proto", 3);
  Puppet& puppet = PuppetWith({});

  const Turn first = puppet.SayPage(1);
  // The puppet is passed as a parameter and not captured: the lambda is a temporary that dies with
  // this statement, while the coroutine runs on and would lose its captures.
  const RoutineHandle quiet =
      puppet.Tell([](Puppet& p) -> Routine { co_await p.TeacherQuiet(); }(puppet));
  Play(1);
  puppet.SayUtterance("second");
  puppet.SayUtterance("");  // silence, which stops no clip
  // The page's clip of 2 seconds is replaced after one. Quiet must wait for the whole new clip of
  // 3 seconds, not for the second that was left of the old one.
  EXPECT_NEAR(SecondsUntil([&] { return !quiet.Running(); }), 3, 0.15);
  EXPECT_FALSE(first.Completed());
  EXPECT_EQ(Heard(), (Texts{"page1-proto", "second-proto"}));
}

TEST_F(LessonModuleTest, ASilenceCountsAlsoWhereSheReactsToSomethingElse) {
  const std::string silence = R"({"all": 0})";
  EvalInput::S().EvalResult = silence;  // at the end of another lesson
  Puppet& puppet = PuppetWith({});
  puppet.ReactTo(true);
  // With the result from before the module this makes four silent reactions, and they must lead to
  // exactly one report.
  for (int answer = 0; answer < 3; ++answer) {
    EvalInput::S().EvalResult = silence;
    puppet.ReactTo(true);
  }
  EXPECT_EQ(Reports(E_DATA_TYPE::LessonStatus).size(), 1u);
}

TEST_F(LessonModuleTest, ARoundThatIsBrokenOffLeavesNeitherTurnNorRecording) {
  Puppet& puppet = PuppetWith({});
  const auto round = [](Puppet& p) -> Routine {
    co_await p.SayPage(1);
    co_await p.Evaluate("page");
    LessonStars::S().FlyStar(3);
  };
  // The round is broken off once while she speaks and once while the child is being recorded.
  const std::function<bool()> moments[] = {
      [&] { return puppet.IsTeacherSpeaking(); },
      [&] { return RecordManager::S().CurrentState() == RecordManager::State::Recording; }};
  for (const auto& moment : moments) {
    const Wait over = puppet.Round(round(puppet));
    ASSERT_TRUE(PlayUntil(moment));
    puppet.BreakOffRound();
    Frames(2);
    // Whoever waits for the round is released when it is broken off and does not hang.
    EXPECT_TRUE(over.await_ready());
    EXPECT_FALSE(puppet.IsTeacherSpeaking());
    EXPECT_EQ(RecordManager::S().CurrentState(), RecordManager::State::Idle);
    // A long stretch of time, so that an evaluation or a star still under way would show itself
    // before the counts below.
    Play(70);
  }
  // The first round ended while she read the page and never came to Evaluate, so there is one
  // evaluation from two rounds.
  EXPECT_EQ(host.Count("Eval"), 1);
  EXPECT_TRUE(Stars().empty());
}

TEST_F(LessonModuleTest, PhotosLieWhereTheReadingModulesPutThem) {
  lesson["type"] = "mix";
  Puppet& puppet = PuppetWith({});
  const std::string prefix = UserDataManager::S().UserID() + "_";
  // The folder is named after EchoReadingModule although the module is a Puppet. With false the
  // photo 7 of page 2 lies under Page_2_review_1, and its file name repeats folder and page after
  // the user's id; with true the folder is Page_2_ReviewCorrection.
  EXPECT_EQ(GetCaptureImageUrl(puppet, 2, 7, false), "EchoReadingModule/Page_2_review_1/" + prefix +
                                                         "EchoReadingModule_Page_2_review_1_7.jpg");
  EXPECT_EQ(GetCaptureImageFolder(puppet, 2, true), "EchoReadingModule/Page_2_ReviewCorrection/");
}

// --- Away and back ---

class Patient : public LessonModule {
  void OnInit() override { WaitWhileAway(); }
  Routine Story() override {
    // If the child was away during the question, the round starts again with the rule in its
    // place. The lambda is no coroutine itself and just returns the one made by Ask, so its
    // capture is not needed after the call.
    co_await Round(Ask("question"), {.onReturn = [this] { return Ask("rule"); }});
    co_await SetTeacherAnimojiByID("tell");
  }
  // The id is taken by value because the coroutine keeps its own copy. A reference to the
  // temporary made from "rule" would dangle once onReturn has returned.
  Routine Ask(std::string id) {
    co_await SetTeacherAnimojiByID(id);
    // From here an absence no longer sends the round back: praise and tell are still said, and the
    // module stops before its end sentence.
    IfAway({.goesOn = true});
    co_await SetTeacherAnimojiByID("praise");
  }
};

// The line during which the child leaves, and all that is heard in the lesson from start to end.
struct Absence {
  const char* during;
  std::vector<std::string> heard;
};

class AwayTest : public LessonTest, public testing::WithParamInterface<Absence> {};

TEST_P(AwayTest, TheModuleStopsAtABoundaryAndGoesOnByItsRule) {
  Define<Patient>();
  Lines({"question", "rule", "praise", "tell"});
  WelcomeAfterAbsence();
  AddModule("Patient", {{"start_sentence", Lines({"start"})}, {"end_sentence", Lines({"end"})}});
  Patient& patient = Reach<Patient>();
  ASSERT_TRUE(PlayUntil([&] { return Said().back() == GetParam().during; }));

  GoAway();
  // Ten seconds are enough to finish what may still be said and to reach the boundary, where the
  // module pauses and the time scale drops to 0.
  Play(10);
  EXPECT_TRUE(patient.IsInPause);
  EXPECT_EQ(Now().scale, 0);

  ComeBack();
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Said(), GetParam().heard);
}

// Leaving during "question" lets that line finish, then comes the welcome and the rule. Leaving
// during "praise" moves the welcome behind "tell". After "start" the story simply begins after the
// welcome, and after "end" the welcome is the last thing heard. The line also names the test case,
// so it has to be unique and a single word.
INSTANTIATE_TEST_SUITE_P(
    During, AwayTest,
    testing::Values(Absence{"start", {"start", "welcome", "question", "praise", "tell", "end"}},
                    Absence{"question",
                            {"start", "question", "welcome", "rule", "praise", "tell", "end"}},
                    Absence{"praise", {"start", "question", "praise", "tell", "welcome", "end"}},
                    Absence{"end", {"start", "question", "praise", "tell", "end", "welcome"}}),
    [](const auto& info) { return std::string(info.param.during); });

}  // namespace
}  // namespace nimbra
