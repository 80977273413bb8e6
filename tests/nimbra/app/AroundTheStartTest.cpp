// What the start of a sample course does besides: it unpacks the shipped bundles and preloads.
#include <gmock/gmock.h>

#include <future>
#include <set>

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/io/Http.h"
#include "engine/io/Zip.h"
#include "engine/ui/Text.h"
#include "nimbra/app/PreLoaderManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/delivery/screens/DownloadPanel.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "tests/stage/engine/WebServer.h"
#include "tests/stage/nimbra/CourseTest.h"

namespace nimbra {
namespace {

using testing::IsEmpty;

// The number behind the comma is the course's type, as in the addresses that a host sends.
constexpr char kAnimals[] = "http://samples.test/lessons/animals.json,1";
constexpr char kBook[] = "http://samples.test/lessons/my-ball.json,1";

class AroundTheStartTest : public CourseTest {
 protected:
  struct Start {
    int frames = 0;
    int64_t bytes = 0;                // that were downloaded
    std::set<std::string> unpacking;  // what the loading screen said of it
  };

  // Up to the lesson's first module.
  Start Begin(const std::string& course, const std::string& next = {}) {
    Start start;
    StartCourse(WriteJson({{"url", course}, {"haveNext", !next.empty()}, {"nextUrl", next}}));
    EXPECT_TRUE(PlayUntil([&] {
      // The condition runs again and again until the lesson starts, so it doubles as the counter
      // of frames.
      ++start.frames;
      const DownloadPanel* panel = UIManager::TryGetUI<DownloadPanel>();
      if (panel && Contains(panel->text->GetText(), "解压")) {
        // A text stays on the screen for several frames. Only its first sight inserts it, so the
        // picture is taken once, at the eighth different text.
        if (start.unpacking.insert(panel->text->GetText()).second && start.unpacking.size() == 8) {
          Shot("unpacking");
        }
      }
      return LessonManager::IsCreated() && LessonManager::S().IsLessonStart;
    }));
    start.bytes = DownloadManager::S().totalBytes;
    return start;
  }

  void Reinstall() {
    // With the cache gone, the next start has to unpack and download like a first one. A restart
    // alone keeps the cache.
    std::filesystem::remove_all(CacheFolder());
    Restart(DefaultOptions());
  }
};

TEST_F(AroundTheStartTest, OnlyTheFirstRunUnpacksAndWhatItUnpacksIsNotDownloaded) {
  const auto shipped = ZipArchive::Open(Platform().GetStreamingPath() + "/assetbundles.zip");
  ASSERT_TRUE(shipped);
  const Start first = Begin(kAnimals);
  // The progress shows one text for each file in the archive, and one before the first.
  EXPECT_EQ(first.unpacking.size(), shipped->Names().size() + 1);  // from 0 % on
  EXPECT_TRUE(first.unpacking.contains("课程资源解压中100.00%"));

  Restart(DefaultOptions());
  const Start second = Begin(kAnimals);
  EXPECT_THAT(second.unpacking, IsEmpty());
  EXPECT_EQ(second.bytes, 0);

  // A broken archive costs the child nothing but the download of the teacher.
  Reinstall();
  Platform().streamingPath = home.Path();
  WriteFile(home.Path() / "assetbundles.zip", "PK, and then nothing");
  const Start without = Begin(kAnimals);
  // The first run's bytes are taken off, since the lesson's own files are downloaded in both. What
  // remains must at least cover the teacher's bundle, which the good archive would have brought.
  EXPECT_GE(without.bytes - first.bytes, std::ssize(*shipped->Read("ab_teacher_Mia.bundle")));
}

TEST_F(AroundTheStartTest, AnAnnouncedCourseCostsNoFrameAndIsInTheCacheAfterwards) {
  const Start alone = Begin(kAnimals);
  Reinstall();
  // The same lesson from an equally empty cache, with and without a next course. Equal counts of
  // frames mean that preloading didn't delay the start.
  EXPECT_EQ(Begin(kAnimals, kBook).frames, alone.frames);
  Seat(ChildKind::Right);
  EXPECT_THAT(PlayToExit(), testing::AnyOf("0", "-10"));

  Restart(DefaultOptions());
  // The book was preloaded while the animals played, so after the restart it starts without a
  // single downloaded byte.
  EXPECT_EQ(Begin(kBook).bytes, 0);
}

TEST_F(AroundTheStartTest, ACourseDoesNotWaitForTheServerOfTheNextOne) {
  const std::string book = *ReadFile(Platform().GetStreamingPath() + "/lessons/my-ball.json");
  Begin(kAnimals);
  Restart(DefaultOptions());

  // Declared before the server and so destroyed after it, because the server's handler waits on
  // it.
  std::promise<void> lessonRuns;
  WebServer server;
  const std::string next = server.On("/next.json", [&](const WebServer::Request&) {
    // Holds the answer back until the test has seen the lesson run, but for 20 seconds at most, so
    // a failure can't hang the test.
    lessonRuns.get_future().wait_for(std::chrono::seconds(20));
    return WebServer::Reply{book};
  });
  SetHttpPatience(0.005);
  Begin(kAnimals, next + ",1");
  // The next course's JSON hasn't arrived, so nothing is known yet that could be preloaded. The
  // count rises once the answer is released, and falls back to zero when the files are there.
  EXPECT_EQ(PreLoaderManager::S().NeedToLoadCount(), 0);

  lessonRuns.set_value();
  SetHttpPatience(10);
  ASSERT_TRUE(PlayUntil([] { return PreLoaderManager::S().NeedToLoadCount() > 0; }));
  EXPECT_TRUE(PlayUntil([] { return PreLoaderManager::S().NeedToLoadCount() == 0; }));
}

}  // namespace
}  // namespace nimbra
