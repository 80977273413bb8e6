/*
 * Plays through the developer's course picker as a user would, tapping, typing and dragging, from
 * the start panel over the modes and games to the lists of courses. CourseListTest adds a service
 * of its own whose reply each test can choose, and describes the carousel of cards as short
 * strings. Lists arrive over the network, so a test has to await a panel before it touches it.
 * Checks on the host's calls clear the record first, so that entry 0 belongs to the tap in
 * question.
 */
#include "tests/nimbra/developer/PickerTest.h"

#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Files.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "nimbra/delivery/screens/DownloadingPanel.h"
#include "nimbra/developer/picker/LessonHasReading.h"
#include "nimbra/developer/picker/LessonIcon.h"
#include "nimbra/developer/picker/LessonsPanel.h"
#include "nimbra/developer/picker/SelectGamePanel.h"
#include "nimbra/developer/picker/SelectLessonDragMessage.h"
#include "nimbra/developer/picker/SelectLessonPanel.h"
#include "nimbra/developer/picker/SelectLessonsManager.h"
#include "nimbra/developer/picker/SelectModePanel.h"
#include "nimbra/framework/Const.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/lesson/sequence/LessonManager.h"

namespace nimbra {
namespace {

TEST_F(PickerTest, TheSampleCourseStartsWithOneTapAndPlaysToItsEnd) {
  Look("start");
  Tap("Start");
  Seat(ChildKind::Right);
  EXPECT_THAT(PlayToExit(), testing::AnyOf("0", "-10"));
  EXPECT_EQ(host.Heard("CourseEnd").at(0).Int(0), 2);
}

TEST_F(PickerTest, ItTakesOverFromAPausedLessonAndRemembersWhatWasTyped) {
  const std::string book = "http://samples.test/lessons/my-ball.json,1";
  Type("GoToUrl", book);
  Tap("Start");
  ASSERT_TRUE(
      PlayUntil([] { return LessonManager::IsCreated() && LessonManager::S().IsLessonStart; }));
  EXPECT_EQ(LessonManager::S().CourseName, "Where Is My Ball?");
  // Pausing first gives the scale of 1 checked below its meaning: leaving a paused lesson has to
  // set time running again.
  ApplicationManager::S().CurrenScence->Pause(true);

  Platform().ExitedLesson();
  ASSERT_TRUE(Await<StartAppPanel>());
  // The panel that comes back is a new start of the picker, yet the field still holds the typed
  // address.
  EXPECT_EQ(Named<InputField>("GoToUrl").GetText(), book);
  EXPECT_EQ(Now().scale, 1);
  Tap("Lists");
  EXPECT_TRUE(Await<SelectLessonPanel>());
}

TEST_F(PickerTest, TheModesLeadToTheAssessmentsTheGamesAndOut) {
  Tap("Lists");
  Look("categories");
  Tap("Back");
  Type("Name", "Ann");
  Look("modes");
  host.calls.clear();
  Tap("Enter");
  EXPECT_THAT(host.Heard("RecordNimbraEvent").at(0).Text(1), testing::HasSubstr("Ann"));

  UIManager::S().OpenUIPanel<SelectGamePanel>();
  Look("games");
  Tap("TurnOverWordGame");
  EXPECT_THAT(CourseCategory::S().GameJsonUrl, testing::EndsWith("samples/Json/TurnOverGame.json"));
  EXPECT_EQ(CourseCategory::S().CourseType, E_COURSE_TYPE::Vocabulary);
  // Choosing no game has to clear the address again, or the earlier game would stay selected.
  UIManager::S().OpenUIPanel<SelectGamePanel>()->Choose(E_GAME_TYPE::None);
  EXPECT_EQ(CourseCategory::S().GameJsonUrl, "");

  Tap("Assessment");
  ASSERT_TRUE(Await<LessonsPanel>());
  EXPECT_EQ(Logged("/api/course?version=0.0.1&type=assessment"), 1);
  Tap("CloseList");
  Look("portal");
  // This button is looked up in the world and tapped by the simulated hand directly, and the hand
  // needs time to finish before the next step.
  EXPECT_TRUE(Service<Hand>().Tap(*World::Current().Find("OpenLists")));
  AwaitHand();
  Tap("Back");
  Play(0.5);  // or it would be a second tap
  Tap("Leave");
  EXPECT_EQ(PlayToExit(2), "0");
}

// Holds the panel that was fetched last. Fetch must have succeeded before the other helpers are
// used, since they go through that panel.
class CourseListTest : public PickerTest {
 protected:
  // Of a service that has this one list.
  LessonsPanel* Fetch(const std::string& list) {
    // The picker appends "/api/course" itself, so it is cut from the published address.
    Const::S().QUILLORY_COURSE_IP_KESTOVO = Replace(Publish("api/course", list), "/api/course", "");
    // Only the first call in a test meets the start panel; later ones find the lists already open.
    if (UIManager::TryGetUI<StartAppPanel>()) Tap("Lists");
    Tap("Reading");
    // Null when no panel opens in time, which the tests of bad replies rely on.
    return panel = Await<LessonsPanel>();
  }
  LessonsPanel* FetchRing(int count) {
    Json list = Json::array();
    // Names run "A", "B", "C" and so on, one letter each, so InView and Cards can be read letter
    // by letter. That works for up to 26 cards.
    for (int i = 0; i < count; ++i) list.push_back({{"course_name", std::string(1, 'A' + i)}});
    return Fetch(WriteJson(list));
  }

  static std::string NameOf(const LessonIcon* card) {
    return TextOf(Member(card->JsonData, "course_name"));
  }
  // Gives the order within IconList, which doesn't change as the ring turns; InView gives the
  // order on the screen.
  std::string Cards() {
    std::string names;
    for (const LessonIcon* card : panel->IconList) names += NameOf(card);
    return names;
  }
  // Left, middle and right; "!" follows each card that can be chosen.
  std::string InView() {
    std::string view;
    for (const int side : {-1, 0, 1}) {
      for (const LessonIcon* card : panel->IconList) {
        // A card counts only if its center is within one pixel of a resting place, so a ring that
        // stopped between two cards gives a shorter string.
        if (!Near(ScreenCenter(*card->object), Pixel(side * panel->MoveDis, -40), 1)) continue;
        view += NameOf(card) + (ReachablePoint(*card->object->Find("Choose")) ? "!" : "");
      }
    }
    return view;
  }
  void Slide(float cards, int frames) {
    // The distance is split evenly around the middle of the screen. Positive values pull the cards
    // to the right, and more frames make a slower drag.
    const float half = cards * panel->MoveDis / 2;
    Drag(Pixel(-half, 100), Pixel(half, 100), frames);
    // The ring may glide on after the release, so the view is read only once StopDrag is off
    // again.
    EXPECT_TRUE(PlayUntil([this] { return !panel->DragMes->StopDrag; }));
  }
  void Select(Dropdown* list, const char* option) {
    Tap(list->object->name);
    // Options exist only in the opened list, hence the first tap. The choice takes effect with the
    // "Select" button at the end.
    EXPECT_TRUE(Service<Hand>().Tap(*list->OpenList()->Find(option)));
    AwaitHand();
    Tap("Select");
  }

  // Turns empty when the panel is closed, which lets a test check for that directly.
  Ref<LessonsPanel> panel;
};

TEST_F(CourseListTest, TheStandInListsTheSamplesAndACardNotesTheChoice) {
  // Noted before the list opens, so that the card of this book shows its mark.
  LessonHasReading::ReadThisLesson("Where Is My Ball?");
  Tap("Lists");
  Tap("Reading");
  ASSERT_TRUE(panel = Await<LessonsPanel>());
  Play(1);
  Look("books");
  const auto book = std::ranges::find(panel->IconList, "Where Is My Ball?", NameOf);
  ASSERT_NE(book, panel->IconList.end());
  EXPECT_EQ((*book)->LessonTitle->GetText(), "Where Is My Ball?_course_id:my-ball_LV :1");
  EXPECT_EQ((*book)->WriteAndIll->GetText(),
            "Written by The Nimbra team/ Illustrated by The Nimbra team");
  // The width tells the real cover from the 1 x 1 picture that stands for a missing one.
  EXPECT_GT((*book)->Icon->texture->Size().x, 500);
  EXPECT_TRUE((*book)->ReadGO->IsShown());
  // The reply is kept on disk under its version and type.
  EXPECT_TRUE(FileExists(CacheFolder() / "Json_0.2.1reading"));

  host.calls.clear();
  Tap("Strip/Choose");
  EXPECT_FALSE(panel || UIManager::TryGetUI<SelectLessonPanel>());
  const SelectLessonsManager& manager = SelectLessonsManager::S();
  EXPECT_EQ(manager.CourseAddress(),
            "http://samples.test/api/course/" + manager.CourseID + "?origin=app");
  // A choice from this service isn't reported to the host, unlike one from the dev service in the
  // next test.
  EXPECT_THAT(host.calls, IsEmpty());
}

TEST_F(CourseListTest, TheDevServiceHasNoLevelsAndTheHostHearsOfTheChoice) {
  Tap("DevLists");
  Tap("Vocabulary");
  ASSERT_TRUE(panel = Await<LessonsPanel>());
  EXPECT_EQ(Logged("/api/course_config?version=0.2.1&type=vocabulary"), 1);
  EXPECT_FALSE(panel->SelectBtn->object->IsShown());
  host.calls.clear();
  Tap("Strip/Choose");
  EXPECT_THAT(host.Heard("RecordNimbraEvent").at(0).Text(1),
              testing::HasSubstr("My First Letters"));
}

TEST_F(CourseListTest, CoursesAreChosenByLevelAndWeekInTheirOrder) {
  // The entries differ in where the level stands, in how the week is written and in having an
  // order: "W 2" has a space, c has a null week and d has none.
  ASSERT_TRUE(Fetch(R"([
      {"course_name": "a", "book_meta": {"level": "2", "week": "W 2"}},
      {"course_name": "b", "book_meta": {"level": "2", "week": "W2"}, "order": 10},
      {"course_name": "c", "book_meta": {"level": "2", "week": null}, "order": 1},
      {"course_name": "d", "book_meta": {"level": "2"}, "order": 9},
      {"course_name": "e", "book_meta": {"level": "2", "book_level": "10"}},
      {"course_name": "f", "book_meta": {"book_level": "10"}}])"));
  // "book_level" wins over "level", so e belongs to 10. The options are sorted as text, which puts
  // "10" before "2".
  EXPECT_THAT(panel->lessonIndex->Options(), ElementsAre("10", "2"));
  EXPECT_THAT(panel->LessonWeek->Options(), ElementsAre("0"));
  EXPECT_EQ(Cards(), "ef");
  Look("two");
  // Two cards don't form a ring, so both can be chosen, not just a middle one.
  for (LessonIcon* card : panel->IconList)
    EXPECT_TRUE(ReachablePoint(*card->object->Find("Choose")));

  Select(panel->lessonIndex, "2");
  EXPECT_THAT(panel->LessonWeek->Options(), ElementsAre("0", "W2", "null"));
  EXPECT_EQ(Cards(), "d");
  Select(panel->LessonWeek, "W2");
  // A course without a week shows under each week of its level, so d joins in. The order is 9 for
  // d, then 10 for b, and a comes last as it has none.
  EXPECT_EQ(Cards(), "dba");
  EXPECT_EQ(panel->SelectPointS.size(), 3u);
  Select(panel->LessonWeek, "null");
  EXPECT_EQ(Cards(), "cd");
  // The dots under the cards belong to the ring and are missing when there are only two.
  EXPECT_THAT(panel->SelectPointS, IsEmpty());
}

TEST_F(CourseListTest, TheRingTurnsBothWaysAndOnlyItsMiddleCanBeChosen) {
  ASSERT_TRUE(FetchRing(3));
  EXPECT_EQ(InView(), "CA!B");
  // Each slide starts where the last one ended. A pull of 0.4 falls back, while 0.7 goes on to the
  // next card. From B, two cards further is A again, as the ring has three.
  const std::pair<float, const char*> slides[] = {{1, "BC!A"},     {-1, "CA!B"}, {-0.4f, "CA!B"},
                                                  {-0.7f, "AB!C"}, {-2, "CA!B"}, {2.2f, "AB!C"}};
  for (const auto& [cards, view] : slides) {
    Slide(cards, 40);
    EXPECT_EQ(InView(), view) << cards;
    // The second letter of the view names the middle card: "AB!C" gives B, index 1.
    const int middle = view[1] - 'A';
    EXPECT_EQ(panel->IconList[middle]->object->LocalScale().x, 1.3f);
    for (int i = 0; i < 3; ++i) {
      EXPECT_EQ(panel->SelectPointS[i]->color == panel->SelectColor, i == middle);
    }
  }
}

TEST_F(CourseListTest, AFlickGlidesOnAndComesToRestOnACard) {
  ASSERT_TRUE(FetchRing(9));
  Play(0.5);
  // Nearly the same distance as the slow 0.7 above, which moved by one card, but in 4 frames
  // instead of 40. The speed carries the ring to C, D or E, and any of these is right if it rests
  // exactly on a card.
  Slide(-0.8f, 4);
  Look("ring");
  EXPECT_THAT(InView(), testing::AnyOf("BC!D", "CD!E", "DE!F"));
}

TEST_F(CourseListTest, ABadReplyShowsNothingAndLeavesTheButtonsFree) {
  // The first reply isn't JSON, the second is JSON but no list. The second fetch also proves that
  // the buttons still work after the first.
  for (const char* reply : {"<html>", R"({"error": 1})"}) {
    EXPECT_FALSE(Fetch(reply));
    EXPECT_FALSE(UIManager::TryGetUI<DownloadingPanel>());
  }
  EXPECT_EQ(Logged("Data Is Null"), 2);

  // A service that is away does not cost the list that was kept.
  ASSERT_TRUE(Fetch(R"([7, {"course_name": "kept"}])"));
  // The 7 is no course but still gets a card. Its name is empty, so it adds nothing to Cards
  // below.
  EXPECT_EQ(panel->IconList[0]->LessonTitle->GetText(), "coming soon");
  Look("coming-soon");
  Tap("CloseList");
  Const::S().QUILLORY_COURSE_IP_KESTOVO += "/gone";
  Tap("Reading");
  EXPECT_FALSE(Await<LessonsPanel>());
  // The failed fetch left the stored list alone, and with this switch on the picker shows it
  // instead of giving up.
  SelectLessonsManager::S().LoadLocalJson = true;
  Tap("Reading");
  ASSERT_TRUE(panel = Await<LessonsPanel>());
  EXPECT_EQ(Cards(), "kept");
}

TEST_F(CourseListTest, NothingOfThePickerOpensOverTheHostsNextCourse) {
  Tap("Lists");
  // The request is under way when the host starts its course. Its reply must not bring up a panel
  // over the lesson, and the panel that was open has to go.
  SelectLessonsManager::S().OnBtnReadingClick(true);
  StartCourse("http://samples.test/l0.json,5");
  EXPECT_FALSE(Await<LessonsPanel>());
  EXPECT_FALSE(UIManager::TryGetUI<SelectLessonPanel>());
}

}  // namespace
}  // namespace nimbra
