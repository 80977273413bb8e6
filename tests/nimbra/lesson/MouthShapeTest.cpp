/*
 * Checks a panel that plays a word's front mouth video and then its side one, and calls back when
 * both are over or passed over. Begin has to come first: it builds the panel inside a module and
 * gives the word its two video ids. Cache or Sign then ties each id to a url, and Start hands both
 * to the panel and counts its ends. Seen tells from the textures which frame a place shows. The
 * first two tests play from files in the cache, the last from a local server.
 */
#include "engine/draw/RawImage.h"
#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "engine/media/VideoPlayer.h"
#include "engine/screen/Screen.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/lesson/dialogs/MouthShapePanel.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/schema/lecture.pb.h"
#include "tests/nimbra/lesson/Puppet.h"
#include "tests/stage/engine/MediaFiles.h"
#include "tests/stage/engine/WebServer.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

class MouthShapeTest : public LessonTest {
 protected:
  void Begin(bool streams) {
    // The tests rely on this answer to choose the source: with 29 the panel streams, with 28 it
    // needs both files in the cache.
    host.answers["getSystemVersion"] = streams ? "29" : "28";
    Define<Puppet>();
    AddModule("Puppet");
    panel =
        Instantiate("LessonModule/Parts/MouthShapePanel", Reach().object)->Get<MouthShapePanel>();
    panel->object->SetActive(false);
    word.set_name("cat");
    word.set_pic_cartoon_select(Config()["words"]["0"]["pic-cartoon-color"]);
    word.set_front_mouth_shape_video_id("front");
    word.set_left_mouth_shape_video_id("left");
  }

  void Sign(const std::string& id, const std::string& url) {
    (*videos.mutable_config()->mutable_videos())[id].set_presignurl(url);
  }
  std::filesystem::path Cache(const std::string& id, const std::string& bytes) {
    // The key is there for the log check in the first test. GetFilePath and Sign must get the same
    // url, or the panel would look for another file.
    const std::string url = "http://videos.test/" + id + ".mp4?key=secret";
    const std::filesystem::path file = DownloadManager::GetFilePath(url);
    WriteFile(file, bytes);
    Sign(id, url);
    return file;
  }
  void Start() {
    ASSERT_TRUE(panel->SetMouthShape(word, videos));
    panel->object->SetActive(true);
    panel->PlayFront({this, [this] { ++ends; }});
  }
  // The frame of its video that a place shows; -1 for its still picture.
  int Seen(const std::string& place) const {
    SceneObject* view = panel->object->Find(place + "/Video");
    const std::shared_ptr<Texture>& shown = view->Get<RawImage>()->texture;
    return shown == view->Get<VideoPlayer>()->targetTexture ? FrameShownBy(*shown) : -1;
  }

  const std::string oneSecond = *ReadFile(MakeVideo(home.Path() / "mouth.mp4", 1));
  Lecture::Word word;
  Lecture::Lesson videos;
  MouthShapePanel* panel = nullptr;
  int ends = 0;
};

TEST_F(MouthShapeTest, PlaysFrontThenSideAndStandsStillInAPause) {
  Begin(false);
  Cache("front", oneSecond);
  EXPECT_FALSE(panel->SetMouthShape(word, videos));
  Sign("left", "");
  // An empty url counts as none, so the panel refuses the word although the id is present.
  EXPECT_FALSE(panel->SetMouthShape(word, videos));
  Cache("left", oneSecond);

  for (int round = 1; round <= 2; ++round) {
    Start();
    // A second call replaces the first callback, so each round adds 10 and never 1.
    panel->PlayFront({this, [this] { ends += 10; }});
    panel->Pause();  // before anything plays
    Play(2);
    EXPECT_EQ(Seen("Front"), -1);
    panel->Resume();
    Play(0.5);
    EXPECT_NEAR(Seen("Front"), 11, 2);
    EXPECT_EQ(Seen("Left"), -1);
    // Half a second of front plus this second ends the one-second front video and leaves the side
    // one about half way.
    Play(1);
    panel->Pause();
    Play(5);
    EXPECT_EQ(Seen("Front"), -1);
    EXPECT_NEAR(Seen("Left"), 9, 3);
    panel->Resume();
    Play(1);
    EXPECT_EQ(Seen("Left"), -1);
    EXPECT_EQ(ends, 10 * round);
    panel->GC();
  }
  EXPECT_EQ(Logged("secret"), 0);

  // The scales agree with width over height, divided by 4:3 and held between 1 and 1.5: 1280x720
  // gives 4/3, 1560x720 would give 1.625 and stays at 1.5, and an upright screen stays at 1.
  for (const auto& [size, scale] : {std::pair(glm::ivec2(1024, 768), 1.0f),
                                    {{1280, 720}, 4 / 3.0f},
                                    {{1560, 720}, 1.5f},
                                    {{720, 1280}, 1.0f}}) {
    stage->SetScreenSize(size);
    panel->ScaleContent();
    EXPECT_FLOAT_EQ(panel->object->LocalScale().y, scale);
    Shot(std::to_string(size.x));
  }
}

TEST_F(MouthShapeTest, ABrokenVideoIsPassedOverAndLeavesTheCache) {
  Begin(false);
  const std::filesystem::path front = Cache("front", "no film"), left = Cache("left", oneSecond);
  Start();
  EXPECT_TRUE(PlayUntil([&] { return ends == 1; }, 3));
  EXPECT_FALSE(FileExists(front)) << "the next course fetches it again";
  EXPECT_TRUE(FileExists(left));
}

TEST_F(MouthShapeTest, AVideoThatIsBrokenOrNeverComesIsPassedOver) {
  Begin(true);
  SetHttpPatience(0.02);
  WebServer server;
  Sign("front", server.On("/front.mp4", [](const auto&) {
    // Nine bytes, just "the start", arrive before the server hangs, so the download neither
    // completes nor is refused.
    return WebServer::Reply{.body = "the start and the rest", .stopAfter = 9, .hangs = true};
  }));
  Sign("left", server.Serve("/left.mp4", oneSecond));
  Start();
  for (int second = 0; second < 8; ++second) stage->Frame(1);
  ASSERT_TRUE(PlayUntil([&] { return Seen("Left") > 5; }, 10));
  ASSERT_TRUE(PlayUntil([&] { return ends == 1; }, 2));

  Sign("front", server.Serve("/front.mp4", "<html>"));
  Sign("left", server.Url("/missing.mp4"));
  Start();
  EXPECT_TRUE(PlayUntil([&] { return ends == 2; }, 7));
}

}  // namespace
}  // namespace nimbra
