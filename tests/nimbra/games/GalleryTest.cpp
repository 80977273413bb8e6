#include <map>
#include <set>

#include "engine/draw/PictureFile.h"
#include "engine/io/Preferences.h"
#include "nimbra/games/gallery/GalleryFrame.h"
#include "nimbra/lesson/book/PageWords.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "tests/nimbra/games/BookGameTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class GalleryTest : public BookGameTest {
 protected:
  GalleryTest() { SetBook(8); }

  std::vector<GalleryFrame*> Pictures() { return Reach().object->FindAllBelow<GalleryFrame>(); }
  std::vector<int> Hung() {
    std::vector<int> pages;
    for (const GalleryFrame* frame : Pictures()) pages.push_back(frame->Index);
    return pages;
  }
  int Ticks() {
    return std::ranges::count_if(
        Pictures(), [](GalleryFrame* frame) { return frame->object->Find("Tick")->IsShown(); });
  }
  int Pale() {
    return std::ranges::count_if(Pictures(), [](GalleryFrame* frame) {
      return frame->object->Find("Veil")->Get<Image>()->color.a > 0.5f;
    });
  }
  // The edge cuts none off, and that page's is among them.
  void ExpectWholePictures(const std::string& asked) {
    for (const GalleryFrame* frame : Pictures()) {
      const SceneObject& game = *Reach().object;
      const float slot = game.ToLocal(frame->object->Position()).x / (game.Size().x / 3);
      EXPECT_NEAR(std::remainder(slot, 1), 0, 0.02);
      if (asked == Format("page{0}", frame->Index)) EXPECT_LT(std::abs(slot), 1.1f);
    }
  }
};

TEST_F(GalleryTest, WithTooFewPagesEachSaysBothSentencesOnceAndAsksNothing) {
  Config()["book_pages"]["4"].erase("picture_book_words");
  Add("GalleryGameModule_3Selects", Texts{"0", "4", "99", "x"});
  Add("GalleryGameModule", Texts{"0", "1", "2", "3", "4"});
  Add("GallyGameModule_L1", Texts{"1", "2", "3", "99"});
  EXPECT_EQ(PlayLesson(), "-4");
  EXPECT_THAT(Heard(), ElementsAre("start", "end", "start", "end", "start", "end"));
  EXPECT_EQ(Logged("can't go on"), 0);
}

TEST_F(GalleryTest, APictureShowsThePartOfItsPageInWhichItsFirstWordIs) {
  const Texts places = {"0,0", "1880,1200", "300,700", "1500,600", "none"};
  const std::string wide = EncodePng(Texture({94, 60}, kWhite).Read());
  for (int page = 1; page <= 5; ++page) {
    PageData(page)["pic"] = Publish(Format("wide{0}.png", page), wide);
    PageData(page)["picture_book_words"]["0"]["position"] = places[page - 1];
  }
  Add("GalleryGameModule", Texts{"1", "2", "3", "4", "5"});
  for (GalleryFrame* frame : Pictures()) {
    const std::string& place = places[frame->Index - 1];
    const Vec2 word = ContentRules::ParsePoint(place).value_or(kPageUnits / 2.0f) / kPageUnits;
    const SceneObject* picture = frame->object->Find("Picture");
    const Vec4 cut = picture->Get<RawImage>()->uvRect;
    EXPECT_NEAR(cut.z * cut.w, 0.7, 0.1) << place;
    EXPECT_GE(std::min(cut.x, cut.y), -1e-4f) << place;
    EXPECT_LE(std::max(cut.x + cut.z, cut.y + cut.w), 1 + 1e-4f) << place;
    EXPECT_GE(word.x, cut.x) << place;
    EXPECT_LE(word.x, cut.x + cut.z) << place;

    // The page's figures are laid over the same part.
    const SceneObject& page = *frame->object->Find("Figures");
    const Vec3 corner = page.ToWorld(PlaceOnPage(page, Vec2(cut)));
    EXPECT_LT(glm::distance(corner, picture->ToWorld(PlaceOnPage(*picture, Vec2(0)))), 1e-3f);
    EXPECT_NEAR(page.Size().x / page.Size().y, kPageUnits.x / kPageUnits.y, 1e-3f) << place;
  }
}

// One stays in the middle, far from what the word names, one runs off to the right, two stand far
// apart, and one leaves the page. All stand behind grass, which is as wide as the page.
TEST_F(GalleryTest, APictureIsAsWideAsThePagesFiguresNeedWhereverTheyGo) {
  PageData(0)["spine"] = {
      {"animation", Publish("book.json", R"({
          "bones": [{"name": "root"}, {"name": "front", "parent": "root"}, {"name": "two", "parent": "root"}, {"name": "in-front-of-figures-3", "parent": "root"}],
          "slots": [{"name": "a", "bone": "front", "attachment": "body"}, {"name": "b", "bone": "two", "attachment": "body"}, {"name": "c", "bone": "in-front-of-figures-3", "attachment": "body"}],
          "skins": {"default": {"a": {"body": {"width": 100, "height": 100}}, "b": {"body": {"width": 100, "height": 100}}, "c": {"body": {"width": 1880, "height": 100}}}},
          "animations": {"0": {}, "1": {}, "2": {}, "3": {}, "4": {}, "1-alive": {},
              "2-alive": {"bones": {"front": {"translate": [{"time": 0}, {"time": 1, "x": 800}, {"time": 2}]}}},
              "3-alive": {"bones": {"front": {"translate": [{"x": -600}]}, "two": {"translate": [{"x": 650}]}}},
              "4-alive": {"bones": {"front": {"translate": [{"time": 0}, {"time": 1, "x": 1400}, {"time": 2}]}}}}})")},
      {"rigging", Publish("book.atlas", "book.png\nsize: 8,8\nbody\n  xy: 0,0\n  size: 8,8\n")},
      {"texture", Picture("book")},
      {"backgrounds", {Picture("s1"), Picture("s2"), Picture("s3"), Picture("s4")}}};
  PageData(1)["picture_book_words"]["0"]["position"] = "1600,700";
  Add("GallyGameModule_L1", Texts{"1", "2", "3", "4"});
  const std::map<int, Vec2> reach = {
      {1, {-50, 660}}, {2, {-50, 840}}, {3, {-650, 700}}, {4, {-50, 940}}};
  for (GalleryFrame* frame : Pictures()) {
    if (!reach.contains(frame->Index)) continue;
    const SceneObject* picture = frame->object->Find("Picture");
    const Vec4 cut = picture->Get<RawImage>()->uvRect;
    const Vec2 needed = reach.at(frame->Index) / kPageUnits.x + 0.5f;
    EXPECT_LE(cut.x, needed.x) << frame->Index;
    EXPECT_GE(cut.x + cut.z, needed.y) << frame->Index;
    EXPECT_LT(cut.z, std::max(needed.y - needed.x, 0.57f) + 0.02f) << frame->Index;
    const Vec2 shown = Vec2(cut.z, cut.w) * kPageUnits;
    EXPECT_NEAR(picture->Size().x / picture->Size().y, shown.x / shown.y, 1e-3f) << frame->Index;
  }
}

TEST_F(GalleryTest, AmongThreeAWrongTapOnlyGreysAndASilentChildIsAnsweredFor) {
  Add("GalleryGameModule_3Selects", Texts{"2", "5", "7"});
  const std::string word = AwaitQuestion();
  const double asked = Now().time;
  EXPECT_THAT(Hung(), UnorderedElementsAre(2, 5, 7));
  Play(3);
  EXPECT_TRUE(HandShows());
  Make(false);
  EXPECT_FALSE(HandShows());
  EXPECT_EQ(std::ranges::count_if(Pictures(), &GalleryFrame::CanBeTouched), 2);

  AwaitClip("good");
  EXPECT_NEAR(Now().time - asked, 3 * 4 + 2, 0.3);
  EXPECT_THAT(Heard(), ElementsAre("start", word, word, word, "good"));
  EXPECT_EQ(Ticks(), 1);
  Play(0.5);
  EXPECT_EQ(Pale(), 1) << "the wrong one stays grey";

  EXPECT_NE(AwaitQuestion(), word);
  EXPECT_FALSE(HandShows());
  EXPECT_EQ(Hung().size(), 3);
  Seat(ChildKind::Wrong);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(HeardLike("good").size(), 3);
  EXPECT_THAT(HeardLike("oops"), IsEmpty());
  EXPECT_THAT(Reports(E_DATA_TYPE::GalleryGame), IsEmpty());
  EXPECT_EQ(Prefs().GetInt("GalleryGameModule_3Selects"), 1);
}

TEST_F(GalleryTest, OnlyTheFirstWalkOnADeviceHasTheHand) {
  for (const bool first : {true, false}) {
    Config()["lessons"] = Json::array();
    Add("GalleryGameModule");
    const GameModule& walk = Reach<GameModule>();
    SecondsUntil([&] { return HandShows() || walk.TakesMoves(); });
    EXPECT_FALSE(HandShows()) << "nothing can be chosen yet";
    Play(3.5);
    EXPECT_EQ(HandShows(), first);
    Seat(ChildKind::Right);
    EXPECT_EQ(PlayLesson(), "0");
  }
}

TEST_F(GalleryTest, TheWalkHangsFivePagesInOrderAndAsksFourOfThem) {
  Add("GalleryGameModule", Texts{"0"});
  const std::vector<int> hung = Hung();
  EXPECT_EQ(hung.size(), 5);
  EXPECT_TRUE(std::ranges::is_sorted(hung));

  // In the first game the wall waits, with the hand on the picture.
  const std::string page = AwaitQuestion();
  const Vec3 place = Pictures()[0]->object->Position();
  EXPECT_NEAR(SecondsUntil([&] { return HandShows(); }), 3, 0.1);
  EXPECT_NEAR(SecondsUntil([&] { return Heard().size() == 3; }), 3, 0.1);
  EXPECT_EQ(Pictures()[0]->object->Position(), place);

  Make(false);
  AwaitClip("oops");
  AwaitClip(page);
  Play(1);
  EXPECT_LT(Pictures()[0]->object->Position().x, place.x);

  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  const std::vector<Json> taps = Reports(E_DATA_TYPE::GalleryGame);
  ASSERT_EQ(taps.size(), 5);
  EXPECT_EQ(taps[0]["TargetWord"], LineOf(page));
  EXPECT_NE(taps[0]["Word"], LineOf(page));
  std::set<Json> found;
  for (const Json& tap : taps)
    if (tap["Word"] == tap["TargetWord"]) found.insert(tap["Word"]);
  EXPECT_EQ(found.size(), 4);
}

TEST_F(GalleryTest, ARightTapWhileZibboIsSadLeadsToTheNextPage) {
  for (const std::string name : {"GalleryGameModule", "GallyGameModule_L1"}) {
    SCOPED_TRACE(name);
    Config()["lessons"] = Json::array();
    Add(name, Texts{"1", "2", "3", "4"});
    const std::string page = AwaitQuestion();
    Make(false);
    Make(true);
    const size_t heard = Heard().size();
    const std::string next = AwaitQuestion();
    EXPECT_NE(next, page) << name;
    EXPECT_EQ(Heard().size(), heard + 1) << name;
    ExpectWholePictures(next);
    EXPECT_EQ(Ticks(), 1) << name;

    // The hall walks on until she is answered, and also stops well for a wrong answer.
    Play(1);
    Make(false);
    Play(0.6f);
    ExpectWholePictures(next);
    Seat(ChildKind::Right);
    EXPECT_EQ(PlayLesson(), "0");
    Seat(ChildKind::Silent);
  }
}

TEST_F(GalleryTest, NoTappedPictureGrowsBeyondTheEdgeOfTheHall) {
  Add("GalleryGameModule", Texts{"1", "2", "3", "4", "5"});
  AwaitQuestion();
  const SceneObject& hall = *Reach().object;
  for (GalleryFrame* frame : Pictures()) {
    if (std::abs(hall.ToLocal(frame->object->Position()).x) > hall.Size().x / 2) continue;
    const SceneObject& border = *frame->object->Find("Border");
    frame->Pop();
    Play(0.25f);
    EXPECT_GT(border.LocalScale().x, 1.2f);
    for (const Vec2 corner : {border.LocalRect().min, border.LocalRect().max})
      EXPECT_LE(std::abs(hall.ToLocal(border.ToWorld({corner, 0})).x), hall.Size().x / 2 + 0.01f);
    Play(0.5f);
    EXPECT_NEAR(border.LocalPosition().x, 0, 1e-3f);
  }
}

TEST_F(GalleryTest, AtLevelOneAWrongTapHasTheLineReadAgainAndTheHandComesAfterSixSeconds) {
  Prefs().SetInt("GalleryGame_LV1", 6);
  Add("GallyGameModule_L1");
  const std::string page = AwaitQuestion();
  EXPECT_EQ(Hung().size(), 4);
  EXPECT_NEAR(SecondsUntil([&] { return HandShows(); }), 6, 0.1);

  Make(false);
  Make(false);
  EXPECT_FALSE(HandShows());
  EXPECT_THAT(Heard(), ElementsAre("start", page, page));

  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Reports(E_DATA_TYPE::GalleryGame).size(), 2 + 4);
  EXPECT_EQ(HeardLike("good").size(), 4);
}

}  // namespace
}  // namespace nimbra
