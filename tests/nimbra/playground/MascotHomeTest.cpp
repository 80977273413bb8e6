/*
 * Lives through the mascot's house: its rooms, toys, costumes, candies, rewards and exam. Buttons
 * are tapped by name, while things in the rooms are pressed at the point of the screen where their
 * box collider is seen. The results are read from the house manager, the current mascot's state
 * and the scene, so Enter has to come before the helpers that use them. A walk between rooms takes
 * about three seconds and ignores other requests, which is why tests wait for its end before they
 * go on.
 */
#include <gmock/gmock.h>

#include <numeric>
#include <set>

#include "engine/draw/Camera.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/media/AudioSource.h"
#include "engine/model/Colliders.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/playground/Places.h"
#include "nimbra/playground/home/CandyManager.h"
#include "nimbra/playground/home/CandyPanel.h"
#include "nimbra/playground/home/HomeZibbo.h"
#include "nimbra/playground/home/ZibboHomeManager.h"
#include "tests/nimbra/playground/PlaygroundTest.h"

namespace nimbra {
namespace {

using testing::AnyOf;
using testing::StartsWith;

class MascotHomeTest : public PlaygroundTest {
 protected:
  void Enter() {
    Open(OpenMascotHome);
    Play(1);
  }
  // This adds a check to each test of the fixture. It runs before the base class is torn down, so
  // the log can still be read.
  ~MascotHomeTest() override { EXPECT_EQ(Logged("The mascot has no state"), 0); }

  static ZibboHomeManager& House() { return ZibboHomeManager::S(); }
  // Ask again after the mascot changes rooms or activities instead of keeping the reference: the
  // exam, for one, makes another object the current mascot.
  static SceneObject& Zibbo() { return *House().CurrentZibbo().object; }
  static std::string State() { return House().CurrentZibbo().State(); }
  // The costume is the first child of Stand, and without one its name is Zibbo.
  static std::string Wearing() { return Zibbo().Find("Stand")->Child(0)->name; }
  static bool IsInTheMirror() {
    // The likeness stays in the scene and is made transparent, so its alpha tells whether he is
    // seen in the mirror.
    return House().object->Find("Likeness")->Get<RawImage>()->color.a > 0;
  }
  static int MascotsShown() { return House().object->FindAllBelow<HomeZibbo>(Among::Shown).size(); }

  // Where the front of a box is seen.
  static Vec2 Spot(const std::string& name) {
    // Hidden boxes are left out, so a thing in a room that isn't shown can't be touched by
    // mistake.
    const std::vector<BoxCollider*> boxes = House().object->FindAllBelow<BoxCollider>(Among::Shown);
    const auto found =
        std::ranges::find(boxes, name, [](BoxCollider* box) { return box->object->name; });
    if (found == boxes.end()) throw std::runtime_error("there is no " + name);
    const BoxCollider& box = **found;
    const SceneObject* thing = box.object;
    // On the mascot the point lies on the front of the box, half its depth from the centre: a
    // depth of 0.2 moves it forward by 0.1. Other things are touched at their centre.
    const Vec3 front(0, 0, thing->IsWithin(&Zibbo()) ? box.extent.z / 2 : 0);
    return House().MainCamera->GetView().WorldToScreen(thing->ToWorld(box.center + front));
  }
  // The default of 0.1 seconds is a tap, while holding his head for 0.4 already counts as petting.
  // The two frames at the end let the release take effect.
  void Touch(const std::string& name, double held = 0.1) {
    Service<Input>().Press(Spot(name));
    Play(held);
    Service<Input>().Release(Service<Input>().Position());
    Frames(2);
  }
  void Go(const std::string& button) {
    Tap(button);
    Play(3.1);
  }
  void Feed(int kind, const std::string& part) {
    Service<Hand>().Drag(ScreenCenter(*Shown(Format("Plate{0}/Candy", kind))), Spot(part));
    // The mouth opens while the candy is still held over him, so this is checked before the hand
    // lets go. A failure here leaves Feed but not the test that called it.
    ASSERT_TRUE(PlayUntil([] { return State() == "OpenMouth"; }, 1));
    AwaitHand();
  }
};

TEST_F(MascotHomeTest, EachDoorLeadsToTheRoomBehindIt) {
  Enter();
  Look("living-room");
  // Each walk starts where the one before ended, so the order of the rows matters. In the living
  // room he stands at 0.17, beside the camera's centre at 0.
  const struct {
    const char *door, *room;
    float camera, zibbo;
  } walks[] = {{"CloakRoomDoor", "CloakRoom", 1.2f, 1.2f},
               {"LivingRoomDoor", "LivingRoom", 0, 0.17f},
               {"CandyRoomDoor", "CandyRoom", -1.2f, -1.2f},
               {"LivingRoomDoor2", "LivingRoom", 0, 0.17f}};
  for (const auto& [door, room, camera, zibbo] : walks) {
    const float before = Zibbo().Position().x;
    const Vec3 shut = Shown(door)->ToWorld({0, -0.34f, 0});
    Touch(door);
    Play(0.8);
    Shot(door);
    EXPECT_EQ(State(), "Walk");
    EXPECT_TRUE(Shown(Format("{0}/Furniture", room)));
    // The product is positive when he moves towards his goal, whichever side it is on. From 1.2 to
    // 0.17, a position of 0.9 gives -0.3 * -1.03, about 0.31. The door's edge must swing the same
    // way, here by at least 0.2 / 1.03, about 0.19.
    EXPECT_GT((Zibbo().Position().x - before) * (zibbo - before), 0);
    EXPECT_GT((Shown(door)->ToWorld({0, -0.34f, 0}).x - shut.x) * (zibbo - before), 0.2f);
    // A request during a walk must be dropped. If it changed the goal, the positions checked below
    // would be wrong.
    House().GotoCandyRoom();  // too early
    Play(1.4);
    EXPECT_FALSE(IsInTheMirror()) << "he has passed it, or isn't there yet";
    Play(1);
    EXPECT_EQ(IsInTheMirror(), room == std::string("CloakRoom"));
    Look(room);
    EXPECT_LT(glm::distance(Shown(door)->ToWorld({0, -0.34f, 0}), shut), 1e-3);
    EXPECT_FLOAT_EQ(House().MainCamera->object->Position().x, camera);
    EXPECT_FLOAT_EQ(Zibbo().Position().x, zibbo);
    for (const std::string each : {"LivingRoom", "CloakRoom", "CandyRoom"}) {
      EXPECT_EQ(Shown(each + "Light") && Shown(each + "HUD"), each == room);
      EXPECT_EQ(Shown(each + "/Furniture") != nullptr, each == room);
      EXPECT_EQ(Shown(each + "Music")->Get<AudioSource>()->IsPlaying(), each == room);
    }
  }
  // He is in this room already, and going there again must not leave touching switched off.
  House().GotoLivingRoom();
  EXPECT_TRUE(House().CanTouch);
  Tap("ExitButton");
  EXPECT_EQ(PlayToExit(5), "0");
}

TEST_F(MascotHomeTest, AChildTriesAllThatIsInTheHouseAndLeaves) {
  for (const auto& [kind, screen] : {std::pair{ChildKind::Right, glm::ivec2(1280, 720)},
                                     {ChildKind::Wrong, {1024, 768}},
                                     {ChildKind::TwoHands, {1560, 720}}}) {
    SCOPED_TRACE(screen.x);
    Restart(DefaultOptions());
    stage->SetScreenSize(screen);
    host.calls.clear();
    Enter();
    Seat(kind);
    // States pass quickly, so they are collected at every poll and compared after the visit.
    std::set<std::string> seen;
    int fullness = 0;
    ASSERT_TRUE(PlayUntil(
        [&] {
          // This has to come first, because the house is gone once the child has left and can't be
          // asked for anything more.
          if (!ZibboHomeManager::TryGet()) return true;
          seen.insert({State(), Wearing()});
          for (const char* panel : {"InfoPanel", "Exam/Pass", "Exam/Fail"})
            if (Shown(panel)) seen.insert(panel);
          fullness = House().ZibboHP;
          return false;
        },
        600));
    EXPECT_EQ(PlayToExit(5), "0");
    EXPECT_THAT(seen, testing::IsSupersetOf({"TouchBody", "TouchLeft", "TouchRight", "InfoPanel",
                                             kind == ChildKind::Wrong ? "Exam/Fail" : "Exam/Pass",
                                             "Pirate", "Party", "King"}));
    // He starts at 20 and a candy of each kind adds 4, 6, 8 and 10, which makes 48.
    EXPECT_EQ(fullness, 20 + 4 + 6 + 8 + 10);
  }
}

TEST_F(MascotHomeTest, APadSeesBothDoorsWhole) {
  Enter();
  stage->SetScreenSize({1024, 768});
  for (const char* door : {"CloakRoomDoor", "CandyRoomDoor"}) {
    const Vec3 nearEdge = Shown(door)->ToWorld({0, -0.34f, 0});
    // 512 give or take 512 is the range from 0 to 1024, the whole width of this screen.
    EXPECT_NEAR(House().MainCamera->GetView().WorldToScreen(nearEdge).x, 512, 512) << door;
  }
}

TEST_F(MascotHomeTest, HeAnswersTapsAndPettingAndGetsBoredWithoutThem) {
  Enter();
  const struct {
    const char* part;
    double held;
    const char* state;
  } touches[] = {{"Head", 0.1, "TouchHead"},
                 {"Body", 0.1, "TouchBody"},
                 {"RightLeg", 0.1, "TouchRight"},
                 {"LeftLeg", 0.1, "TouchLeft"},
                 {"Head", 0.4, "EndTouch"}};
  for (const auto& [part, held, state] : touches) {
    Touch(part, held);
    EXPECT_THAT(State(), StartsWith(state));
    // He must be idle again before the next touch, or its state could be mistaken for the last
    // one's.
    ASSERT_TRUE(PlayUntil([] { return State() == "Idle"; }, 2));
  }
  // On the body a press becomes petting later than on the head: not after 0.4 seconds, but surely
  // after 3.4.
  Service<Input>().Press(Spot("Body"));
  Play(0.4);
  EXPECT_NE(State(), "BeginTouch");
  Play(3);
  EXPECT_EQ(State(), "BeginTouch");
  Service<Input>().Release(Spot("Body"));
  Frames(2);
  EXPECT_EQ(State(), "EndTouch");

  Touch("Body");
  // The touch restarts the wait for boredom, which must come between about 5.5 and 6.2 seconds
  // later.
  Play(5.5);
  EXPECT_EQ(State(), "Idle");
  Play(0.7);
  EXPECT_THAT(State(), AnyOf(StartsWith("ExcitedIdle"), "Idle2", "Idle3"));
  // Two idle minutes take him through many changes of state, and the fixture's destructor then
  // checks that none was missing.
  Play(120);
}

TEST_F(MascotHomeTest, TheToysAnswerButNotThroughAPanelAndTheClockIsRight) {
  Enter();
  const float parked = Shown("car")->Position().x;
  Touch("car");
  Play(0.5);
  // The second touch must not turn the car round. If it did, the car wouldn't be at the far end
  // below.
  Touch("car");  // on its way
  Play(2);
  EXPECT_LT(Shown("car")->Position().x, parked - 0.2f);
  Touch("car");
  Play(2);
  EXPECT_FLOAT_EQ(Shown("car")->Position().x, parked);

  Touch("globe");
  Touch("photo1");
  Look("toys");
  EXPECT_NE(Shown("globe/Model")->LocalRotation(), kNoRotation);
  EXPECT_EQ(Shown("photo1")->LocalScale().x, 1.5f);
  Touch("book");
  Look("book");
  // The book's panel covers the photo. A touch that went through would shrink it back to 1.
  Touch("photo1");
  EXPECT_EQ(Shown("photo1")->LocalScale().x, 1.5f);
  Tap("CloseInfo");
  Touch("photo1");
  EXPECT_EQ(Shown("photo1")->LocalScale().x, 1);

  // The child's right is -x.
  Play(15 * 60);
  // Local minutes since the epoch, whose remainders give the hands. At 15:20 the hour hand has 920
  // % 720 = 200 minutes, or 100 degrees, and the minute hand 20, or 120 degrees.
  const int64_t minutes = (UnixMilliseconds() / 1000 + UtcOffsetSeconds()) / 60;
  for (const auto& [hand, round] : {std::pair{"Hour", 720}, {"Minute", 60}}) {
    const float angle = glm::radians(360.0f * (minutes % round) / round);
    const Vec3 way = Shown(Format("Clock/{0}", hand))->Rotation() * Vec3(0, 0, 1);
    // The tolerance allows the minute hand to be one minute off: 6 degrees move its tip by about
    // 0.105.
    EXPECT_LT(glm::distance(way, Vec3(-std::sin(angle), std::cos(angle), 0)), 0.11f) << hand;
  }
}

TEST_F(MascotHomeTest, ACostumeIsPutOnAndTakenOffAgain) {
  Enter();
  Go("ToCloakRoom");
  Touch("prop");
  Play(0.5);
  EXPECT_FALSE(Shown("DoorButton") || Shown("ExitButton"));
  // Tapping the worn costume's card again takes it off, whereas another card replaces it directly,
  // as Party gives way to King.
  for (const auto& [card, worn] : {std::pair{"Costume1", "Pirate"},
                                   {"Costume1", "Zibbo"},
                                   {"Costume2", "Party"},
                                   {"Costume3", "King"}}) {
    Tap(card);
    EXPECT_EQ(Wearing(), worn);
    EXPECT_EQ(State(), "ChangeCostume");
    EXPECT_EQ(Shown(Format("{0}/Check", card)) != nullptr, Wearing() != "Zibbo");
    EXPECT_EQ(MascotsShown(), 1);
    const auto picture = [](SceneObject* of) { return of->FindBelow<RawImage>()->texture; };
    // The mirror has to show the same picture as the card of what he wears. Costume0 is the card
    // for no costume.
    EXPECT_EQ(picture(Shown("Likeness")), picture(Shown(Wearing() == "Zibbo" ? "Costume0" : card)));
  }
  Play(2);
  Look("costumes");
  EXPECT_FALSE(Shown("Costume2/Check"));
  Tap("CloseCloak");
  Go("DoorButton");
  EXPECT_EQ(Wearing(), "King");
  EXPECT_TRUE(Shown("LivingRoomHUD"));

  Touch("bookcase");  // he reads in it, too
  Play(2);
  // The exam has a mascot of its own, which must take over the costume while the other one is
  // hidden.
  EXPECT_EQ(Zibbo().name, "ClassZibbo");
  EXPECT_EQ(Wearing(), "King");
  EXPECT_EQ(MascotsShown(), 1);
}

TEST_F(MascotHomeTest, HeEatsACandyThatIsDroppedOnHisMouth) {
  Enter();
  Go("ToCandyRoom");
  Touch("candy_01");
  Play(0.5);
  // The mouth is given in his own coordinates, so the drop is tried at a point that doesn't depend
  // on a collider.
  const Vec2 mouth =
      House().MainCamera->GetView().WorldToScreen(Zibbo().ToWorld({0, 0.125f, 0.1f}));
  Service<Hand>().Drag(ScreenCenter(*Shown("Plate0/Candy")), mouth);
  AwaitHand();
  EXPECT_EQ(State(), "EatCandy");
}

TEST_F(MascotHomeTest, CandyOnHisHeadFillsHimUntilItRunsOut) {
  host.Serve("nimbra/skin/get_asset", R"({"ai_teachers": [{"species_name": "Zibbo"}]})");
  Enter();
  Go("ToCandyRoom");
  Touch("candy_01");
  Play(0.5);
  const Vec3 plate = Shown("Plate1/Candy")->Position();
  // A candy dropped on his body isn't eaten: it returns to its plate and isn't taken off the
  // count, which is 9 after the next one.
  Feed(1, "Body");
  EXPECT_EQ(State(), "CloseMouth");
  EXPECT_EQ(Shown("Plate1/Candy")->Position(), plate);
  Feed(1, "Head");
  EXPECT_EQ(State(), "EatCandy");
  EXPECT_EQ(TextIn("Plate1/Count"), "9");
  Play(0.5);
  Look("candy");
  // One candy from Plate1 adds 6 to the 20 he starts with, so the bar is filled to 0.26.
  EXPECT_FLOAT_EQ(Shown("HpImage")->Get<Image>()->fillAmount, 0.26f);

  // Ten candies of 10 would take him from 26 to 126, but he stops at 100 and still eats them. For
  // the eleventh he opens his mouth and closes it again, as the plate is empty.
  for (int candy = 0; candy < 11; ++candy) Feed(3, "Head");
  EXPECT_EQ(State(), "CloseMouth");
  EXPECT_EQ(TextIn("Plate3/Count"), "0");
  EXPECT_EQ(House().ZibboHP, 100);
  EXPECT_TRUE(PlayUntil([] { return State() == "CandyIdle"; }, 7));
  Tap("BackCandyButton");
  Go("DoorButton2");
  EXPECT_TRUE(Shown("LivingRoomHUD"));
}

TEST_F(MascotHomeTest, ARewardIsCountedAndFliesIntoItsCorner) {
  Enter();
  CandyManager& rewards = CandyManager::S();
  const auto icon = rewards.GetCandy();
  // The position of the icon in the list is also the index of its count.
  const auto kind = std::ranges::find(rewards.GetIconList(), icon) - rewards.GetIconList().begin();
  EXPECT_EQ(rewards.GetCandyCount().at(kind), 1);
  rewards.ShowCandy();
  EXPECT_EQ(std::reduce(rewards.GetCandyCount().begin(), rewards.GetCandyCount().end()), 2);
  Play(1);
  Shot("reward");
  UIManager::TryGetUI<CandyPanel>()->UIAnim1();
  Play(3.2);
  EXPECT_LT(
      glm::distance(Shown("CandyPanel/Candy")->Position(), Shown("CandyPanel/Corner")->Position()),
      0.01);
  rewards.CloseCandyPanel();
  EXPECT_FALSE(Shown("CandyPanel"));
}

TEST_F(MascotHomeTest, OnePoorPageFailsTheExamAndNineGoodOnesPassIt) {
  Enter();
  Touch("bookcase");
  Play(2);
  Look("cover");
  EXPECT_TRUE(Shown("Exam/Child") && !Shown("Hud"));
  Tap("StartExam");
  EXPECT_EQ(TextIn("Exam/Time"), "10");
  // An answer can be given only when the page is listening, so the microphone is awaited before
  // each one. The right answer leads to the second page, whose text includes the space at its end.
  AwaitMicrophone();
  standIn->microphone.SayRight();
  AwaitMicrophone();
  EXPECT_EQ(standIn->microphone.Waiting()->text, "the puppy runs to the train ");
  standIn->microphone.SayWrong();
  ASSERT_TRUE(PlayUntil([] { return Shown("Exam/Fail"); }));
  EXPECT_NEAR(SecondsUntil([] { return Shown("CloseExam"); }), 4, 0.1);
  Shot("fail");
  EXPECT_EQ(TextIn("Exam/Time"), "");
  Tap("CloseExam");
  Play(2);
  EXPECT_LT(glm::distance(Zibbo().Position(), Vec3(0.17f, 0, -0.02f)), 1e-3);

  Touch("bookcase");
  Play(2);
  EXPECT_FALSE(Shown("Exam/Child"));
  Tap("StartExam");
  // All nine pages have to be read well, and one poor page has just ended the exam at once.
  for (int page = 0; page < 9; ++page) {
    AwaitMicrophone();
    Shot(Format("page{0}", page));
    standIn->microphone.SayRight();
  }
  ASSERT_TRUE(PlayUntil([] { return Shown("Exam/Pass"); }));
  EXPECT_NEAR(SecondsUntil([] { return Shown("CloseExam"); }), 3, 0.1);
  Shot("pass");
  Tap("CloseExam");

  Go("ToCloakRoom");
  // Changing clothes after an exam must not bring the exam's mascot back beside the one at home.
  House().SelectCostume(2);
  EXPECT_EQ(MascotsShown(), 1);
}

}  // namespace
}  // namespace nimbra
