/*
 * Gets the files of a class and hands its film to the VideoClassManager in the engine scene.
 * Download has the points laid first, waits for the files and gives the film's address last.
 * ListFiles logs through the manager, so it must not run before Download has found it.
 */
#include "nimbra/video/older/VideoClassScene.h"

#include "engine/core/World.h"
#include "nimbra/schema/MapOrder.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/video/older/VideoClassManager.h"
#include "nimbra/video/older/VideoClassUrlManager.h"

namespace nimbra {

Routine VideoClassScene::Download() {
  manager = World::Current().Find<VideoClassManager>();
  manager->Init(GetCoins);
  co_await DownloadClass();
  // The scene may have gone during the wait, and the lines below would still use it.
  if (!Alive()) co_return;

  manager->Log("Download finish!");
  DownloadDone = true;
  // Replaces what VideoClassUrlManager::Presign may have stored. If that answer comes later, it
  // finds the address filled and leaves it.
  VideoClassUrlManager::S().VideoURL = Lesson->video().presignurl();
  manager->SetURL(Lesson->course_name());
}

void VideoClassScene::ListFiles(Files& files) {
  for (const Json& point : Points())
    files.emplace_back(TextOf(Member(point, "directions", "hint")));
  for (const auto& [key, word] : InOrder(Lesson->config().words())) {
    files.emplace_back(word.pic());
    files.emplace_back(word.audio());
  }
  for (const auto& [id, utterance] : InOrder(Lesson->config().animojis()))
    files.emplace_back(utterance.audio());
  manager->Log("Begin download!");
}

// A wait for the host's proxy would go on, and take the next course's answer.
void VideoClassScene::Unload() { VideoClassUrlManager::S().StopAllRoutines(); }

void VideoClassScene::OnPause(bool isPause) {
  if (isPause && manager) manager->ShowExitPanel();
}

}  // namespace nimbra
