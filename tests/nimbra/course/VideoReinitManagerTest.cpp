/*
 * Checks that a video starts without the host's word on its audio, and that this word is heard
 * only while the manager is enabled. Both tests use the manager's singleton and read its
 * reinitFinish flag.
 */
#include "engine/media/VideoPlayer.h"
#include "nimbra/course/VideoReinitManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "tests/stage/engine/MediaFiles.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using VideoReinitManagerTest = SystemTest;

TEST_F(VideoReinitManagerTest, StartsAVideoWithoutWaitingForTheHost) {
  VideoReinitManager& videos = VideoReinitManager::S();
  VideoPlayer* player = SceneObject::Make("Screen")->Add<VideoPlayer>();
  player->url = MakeVideo(home.Path() / "video.mp4", 1);
  EXPECT_FALSE(player->StartRoutine(videos.PlayVideo(player)).Running());
  Play(0.5);
  EXPECT_GT(player->Time(), 0.4);
  EXPECT_FALSE(videos.reinitFinish);

  // The player may be gone by the time the caller runs the routine.
  Routine late = videos.PlayVideo(player);
  // The routine exists but has not run, so it meets a player that is already destroyed and must
  // end without an error.
  player->object->Destroy();
  videos.StartRoutine(std::move(late));
  EXPECT_TRUE(errors.empty());
}

TEST_F(VideoReinitManagerTest, HearsTheHostOnceAndOnlyWhileEnabled) {
  VideoReinitManager& videos = VideoReinitManager::S();
  // Disabled comes first, while the flag is still false; the single log line then belongs to the
  // enabled round.
  for (const bool enabled : {false, true}) {
    videos.SetEnabled(enabled);
    Platform().OnDidFinishAudioReinit("");
    EXPECT_EQ(videos.reinitFinish, enabled);
  }
  EXPECT_EQ(Logged("VideoReinitManager PlayVideo DidFinishAudioReinit"), 1);
}

}  // namespace
}  // namespace nimbra
