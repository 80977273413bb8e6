#include <gmock/gmock.h>

#include "desktop/host/Account.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/Texture.h"
#include "engine/io/Format.h"
#include "engine/media/AudioSource.h"
#include "engine/model/ModelAnimation.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/playground/Places.h"
#include "nimbra/playground/wardrobe/SkinPreview.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"
#include "tests/nimbra/playground/PlaygroundTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class WardrobeTest : public PlaygroundTest {
 protected:
  void HaveStars(int stars) {
    desktop::Account{.stars = stars}.Save(home.Path() / "service.json");
    Restart(DefaultOptions());
  }
  void Enter() {
    Open([] { OpenWardrobe(); });
    Play(2);
  }

  static std::vector<SceneObject*> Rows() {
    std::vector<SceneObject*> rows = Shown("UISkinManager/Content")->Children();
    std::erase_if(rows, [](SceneObject* row) { return !row->IsActive(); });
    return rows;
  }
  // Each row's price, "own" or "worn"; the selected one in brackets.
  static Texts Offered() {
    Texts offered;
    for (SceneObject* row : Rows()) {
      const auto shows = [row](const char* part) { return row->Find(part)->IsActive(); };
      std::string text = shows("iprices") ? row->Find("bt_buy_text")->Get<Text>()->GetText() : "";
      if (shows("lb_owner")) text += shows("equiponState") ? "worn" : "own";
      offered.push_back(shows("selected") ? "[" + text + "]" : text);
    }
    return offered;
  }
  void Pick(int row, double seconds = 1.5) {
    ASSERT_TRUE(Service<Hand>().Tap(*Rows().at(row)));
    Play(seconds);
  }
  void TapAndWait(const std::string& name) {
    Tap("UISkinManager/" + name);
    Play(1.5);
  }
  static SceneObject* Previewed() {
    const auto animation =
        Shown("Ren") && Shown("skin") ? Shown("skin")->FindBelow<ModelAnimation>() : nullptr;
    return animation ? animation->object : nullptr;
  }
  // Something is drawn where the picture is shown, and its top is not cut off.
  static bool HeadIsInThePicture() {
    const RawImage& picture = *Shown("Ren")->Get<RawImage>();
    const Pixels pixels = picture.texture->Read();
    const auto first = std::ranges::find_if(pixels.data, [](Rgba pixel) { return pixel.a > 0; });
    const float row = (first - pixels.data.begin()) / pixels.size.x;
    const float down = (row / pixels.size.y - picture.uvRect.y) / picture.uvRect.w;
    return down > 0.01f && down < 0.5f;
  }
  static std::string Doing() { return Previewed()->Get<ModelAnimation>()->Current()->name; }

  // The service answers such requests only when the test hands them to it.
  void Hold(const std::string& method, const std::string& part) {
    host.On(method, [=, this](const HostCall& call) {
      Contains(call.Text(0), part) ? held.push_back(call) : standIn->Call(call);
    });
  }
  std::vector<HostCall> held;
};

TEST_F(WardrobeTest, ASkinIsBoughtAndWornAndStillIsAtTheNextStart) {
  HaveStars(10);
  HaveBeenHere();
  Enter();
  EXPECT_THAT(Offered(), ElementsAre("[worn]", "5", "8", "10", "15"));
  EXPECT_EQ(TextIn("lb_level"), "10");
  EXPECT_FALSE(Shown("Bt_wear") || Shown("StarHint"));

  TapAndWait("bt_left");
  Pick(3, 0.6);
  Look("change");
  Play(1);
  Look("pirate");
  EXPECT_EQ(Previewed()->name, "Pirate");
  TapAndWait("Bt_wear");
  Look("buy");
  EXPECT_EQ(TextIn("lb_buy_prices"), "10");
  TapAndWait("buy_cancel");
  EXPECT_THAT(Posted("skin/purchase_skin"), IsEmpty());
  TapAndWait("Bt_wear");
  TapAndWait("buy_OK");
  EXPECT_THAT(Offered(), ElementsAre("worn", "[own]", "5", "8", "15"));
  EXPECT_EQ(TextIn("lb_level"), "0");
  EXPECT_TRUE(Shown("StarHint")) << "without stars there is nothing to be had";

  EXPECT_TRUE(Shown("skin")->Find("camera")->IsShown()) << "it would be a still picture";
  EXPECT_EQ(Doing(), "rest");
  Tap("Bt_wear");
  Play(0.8);
  EXPECT_EQ(Doing(), "show_twirl");
  EXPECT_FALSE(Shown("Bt_wear"));
  EXPECT_EQ(Logged("worker to show"), 2);

  // What is too dear is not offered, and he says so once at a time.
  Play(3);
  Pick(2);
  Tap("Bt_wear");
  Play(1);
  Tap("Bt_wear");
  EXPECT_FALSE(Shown("BuyRoot"));
  EXPECT_GT(AudioManager::S().ZibboVoice().Time(), 1);
  TapAndWait("bt_exit");
  EXPECT_EQ(PlayToExit(5), "0");
  EXPECT_EQ(Tracked("Cos_StayInfo").at(0)["type"], 1);

  Restart(DefaultOptions());
  Enter();
  EXPECT_THAT(Offered(), ElementsAre("own", "[worn]", "5", "8", "15"));
  EXPECT_EQ(Previewed()->name, "Pirate");
}

TEST_F(WardrobeTest, TheMapLeadsHereThroughAGuideAndBack) {
  host.On("GetRequest", [this](const HostCall& call) {
    Contains(call.Text(0), "enter_playground") ? host.Respond(call, R"({"data": {"id": 1}})")
                                               : standIn->Call(call);
  });
  OpenMap();
  Tap("bt_zibbo");
  ASSERT_TRUE(PlayUntil([this] { return host.Count("DoneLoad") == 2; }));
  Play(1);
  Look("guide");
  EXPECT_FALSE(Shown("StarHint"));  // one hand at a time
  Tap("FirstPanel");
  Play(0.7);
  Look("guide-teachers");
  EXPECT_THAT(Posted("playground_misc_event_add"), SizeIs(1));
  Tap("SecondPanel");
  Play(0.2);
  EXPECT_EQ(Posted("playground_misc_event_add").at(1)["event_type"], "enter_ZibboHomeFinish");
  Tap("Start_Top");
  Look("stars");
  Tap("CloseTicketIntroButton");

  Tap("bt_exit");
  ASSERT_TRUE(PlayUntil([this] { return host.Count("DoneLoad") == 3; }));
  EXPECT_FALSE(Shown("UISkinManager") || Shown("skin"));
  EXPECT_FALSE(AudioManager::S().ZibboVoice().IsPlaying());  // no second welcome
  EXPECT_EQ(Tracked("Cos_StayInfo").at(0).value("type", 0), 0);
  Tap("PlayGroundPanel/Zibbo");
  ASSERT_TRUE(PlayUntil([this] { return host.Count("DoneLoad") == 4; }));
  EXPECT_FALSE(Shown("FirstPanel"));
}

TEST_F(WardrobeTest, EverySkinOfTheSamplesComesAliveAndOnlyTeachersGetAFace) {
  HaveBeenHere();
  Enter();
  Texts seen;
  for (const std::string persona : {"Tessily", "Corvan", "Zibbo"}) {
    TapAndWait(persona);
    for (int row = 0; row < std::ssize(Rows()); ++row) {
      if (row > 2) TapAndWait("bt_left");
      Pick(row);
      ASSERT_TRUE(Previewed()) << persona << row;
      seen.push_back(Previewed()->name);
      if (row == 1) Look(persona);
      EXPECT_TRUE(HeadIsInThePicture()) << seen.back();
      const bool teacher = persona != "Zibbo";
      EXPECT_EQ(Doing(), teacher ? "idle" : "rest");
      EXPECT_EQ(Previewed()->FindBelow<BlendshapeDriver>() != nullptr, teacher);
      EXPECT_TRUE(Rows()[row]->FindBelow<RawImage>()->IsLive());
    }
  }
  EXPECT_THAT(seen, ElementsAre("Mia", "MiaSunny", "MiaWinter", "Max", "MaxMagician", "Zibbo",
                                "Party", "Chef", "Pirate", "King"));
}

TEST_F(WardrobeTest, StarsBuyTheSkinThatIsShownWhateverTheServiceDoes) {
  HaveStars(30);
  HaveBeenHere();
  Enter();
  Hold("GetRequest", "get_skins");
  Tap("Tessily");
  Tap("Corvan");
  standIn->Call(held.at(1));
  Play(1);
  standIn->Call(held.at(0));
  Play(1);
  EXPECT_THAT(Offered(), ElementsAre("[worn]", "10"));
  Tap("Zibbo");
  host.Respond(held.at(2), "", false);
  Pick(1);

  held.clear();
  Hold("PostRequest", "purchase_skin");
  TapAndWait("Bt_wear");
  Tap("buy_OK");
  Tap("buy_OK");
  ASSERT_THAT(held, SizeIs(1));
  host.Respond(held[0], R"({"code": 1})");
  Play(0.5);
  EXPECT_EQ(held.at(1).method, "GetRequest") << "the skins are asked for again";
  standIn->Call(held[1]);
  Play(0.5);
  Tap("buy_OK");  // it is still for sale, so the dialog has stayed
  EXPECT_EQ(held.at(2).Text(1), R"({"species_name":"Corvan","skin_idx":1})");
  standIn->Call(held[2]);
  Play(1);

  // The new list has not come.
  EXPECT_THAT(Offered(), ElementsAre("worn", "[own]"));
  EXPECT_EQ(TextIn("lb_level"), "20");
  TapAndWait("Bt_wear");
  EXPECT_THAT(Posted("skin/activate_skin"), SizeIs(1));
}

TEST_F(WardrobeTest, APurchaseWhoseAnswerIsLostShowsInTheEnd) {
  HaveStars(12);
  HaveBeenHere();
  Enter();
  host.On("PostRequest", [this](const HostCall& call) {
    host.Respond(call, "", false);
    standIn->Call(call);
  });
  Pick(2);
  TapAndWait("Bt_wear");
  TapAndWait("buy_OK");
  EXPECT_THAT(Offered(), ElementsAre("worn", "[own]", "5", "10", "15"));
  EXPECT_EQ(TextIn("lb_level"), "4");
  EXPECT_FALSE(Shown("BuyRoot"));
}

TEST_F(WardrobeTest, ALateBalanceBringsNoSpentStarsBack) {
  HaveStars(30);
  HaveBeenHere();
  Enter();
  Hold("GetRequest", "get_ticket");
  Tap("Corvan");
  Play(1);
  Pick(1);
  TapAndWait("Bt_wear");
  TapAndWait("buy_OK");
  EXPECT_EQ(TextIn("lb_level"), "20");

  ASSERT_THAT(held, SizeIs(2));
  host.Respond(held[0], R"({"data": {"star_num": 30}})");
  Play(0.1);
  EXPECT_EQ(TextIn("lb_level"), "20");
  host.Respond(held[1], R"({"data": {"star_num": 25}})");  // earned on another device
  Play(0.1);
  EXPECT_EQ(TextIn("lb_level"), "25");
}

TEST_F(WardrobeTest, TheDialogClosesWhenTheStarsAreGoneButNotWhileItsOwnPurchaseTakesThem) {
  HaveStars(10);
  HaveBeenHere();
  Enter();
  Hold("GetRequest", "get_ticket");
  Hold("PostRequest", "purchase_skin");
  Tap("Corvan");
  Play(1);
  Pick(1);
  TapAndWait("Bt_wear");
  Tap("buy_OK");
  ASSERT_THAT(held, SizeIs(2));
  const std::string noStars = R"({"data": {"star_num": 0}})";
  host.Respond(held[0], noStars);
  Play(0.2);
  EXPECT_TRUE(Shown("BuyRoot"));
  host.Respond(held[1], R"({"code": 1})");
  Play(0.5);
  EXPECT_TRUE(Shown("BuyRoot"));
  host.Respond(held.at(2), noStars);
  Play(0.2);
  EXPECT_FALSE(Shown("BuyRoot"));
}

TEST_F(WardrobeTest, WhoIsQuickerThanTheServiceIsNotToldThatItLacksStars) {
  HaveStars(30);
  host.On("GetRequest", [this](const HostCall& call) {
    if (Contains(call.Text(0), "get_ticket")) return held.push_back(call);
    Contains(call.Text(0), "misc_event") ? host.Respond(call, R"({"data": {"id": 1}})")
                                         : standIn->Call(call);
  });
  Enter();
  Pick(1);
  TapAndWait("Bt_wear");
  EXPECT_FALSE(Shown("BuyRoot") || AudioManager::S().ZibboVoice().IsPlaying());
  ASSERT_THAT(held, SizeIs(1));
  standIn->Call(held[0]);
  Play(0.5);
  EXPECT_TRUE(Shown("BuyRoot"));
}

TEST_F(WardrobeTest, ThePreviewEndsOnTheLastSkinAskedFor) {
  HaveBeenHere();
  Enter();
  SkinPreview& preview = *Shown("UISkinManager")->Get<SkinPreview>();
  const auto ask = [&](const char* id) {
    return preview.DisplaySkin({.delay = 0.5f, .skinid = id});
  };
  ask("zibbo-king");
  Play(0.2);
  EXPECT_TRUE(ask("zibbo-chef"));
  EXPECT_FALSE(ask("zibbo-king"));
  Play(3);
  EXPECT_TRUE(Shown("skin/King"));

  ask("unknown");
  Play(1);
  EXPECT_EQ(Logged("worker to show unknown"), 1);

  preview.Info.mutable_skins(0)->set_path("gone.bundle");
  ask("zibbo");
  Play(3);
  EXPECT_FALSE(Shown("Ren") || Shown("Download_progress"));
  ask("zibbo-chef");
  Play(3);
  EXPECT_TRUE(Shown("Ren") && Shown("skin/Chef"));
}

TEST_F(WardrobeTest, ASkinMayComeLateAndOneThatWasGivenUpCanBeAskedForAgain) {
  HaveBeenHere();
  Enter();
  auto mapping = std::make_shared<Assetbundle::ABMappingFile>(*AssetBundleManager::S().DataBase);
  mapping->set_prefix("http://published.test/late/");
  AssetBundleManager::S().DataBase = mapping;
  const auto arrives = [&](const std::string& bundle) {
    Publish("late/" + ToPlatform(mapping->files().at(bundle), bundle),
            *ReadFile(Samples() / bundle));
  };
  SkinPreview& preview = *Shown("UISkinManager")->Get<SkinPreview>();
  preview.DisplaySkin({.skinid = "zibbo-chef"});
  Play(1);
  arrives("mascot/Chef.bundle");
  EXPECT_TRUE(PlayUntil([] { return Shown("skin/Chef"); }, 5));

  preview.DisplaySkin({.skinid = "zibbo-king"});
  Play(1);
  preview.DisplaySkin({.skinid = "zibbo-chef"});
  EXPECT_TRUE(PlayUntil([] { return Shown("skin/Chef"); }, 1)) << "nobody waits for the king";
  preview.DisplaySkin({.skinid = "zibbo-king"});
  EXPECT_TRUE(PlayUntil([this] { return Logged("Load Failure:") > 0; }, 20));
  Play(1);
  EXPECT_FALSE(Shown("Download_progress"));
  arrives("mascot/King.bundle");
  EXPECT_TRUE(preview.DisplaySkin({.skinid = "zibbo-king"}));
  EXPECT_TRUE(PlayUntil([] { return Shown("skin/King"); }, 5));
}

TEST_F(WardrobeTest, ALiveClassCallsAlsoWhomTheMapHasLedHere) {
  HaveBeenHere();
  OpenMap();
  ApplicationManager::S().CourseBeginTime = DateTimeUtil::LocalNow() + std::chrono::seconds(50);
  Play(1);
  Tap("PlayGroundPanel/Zibbo");
  ASSERT_TRUE(PlayUntil([] { return Shown("UISkinManager"); }));
  EXPECT_EQ(PlayToExit(50), "-9");
}

TEST_F(WardrobeTest, AChildSpendsItsStarsAndLeaves) {
  HaveStars(14);
  Enter();
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayToExit(120), "0");
  EXPECT_THAT(Posted("skin/purchase_skin"), SizeIs(2));
}

}  // namespace
}  // namespace nimbra
