/*
 * Brings the wardrobe on screen and takes it away again. Loading notes the time, the download
 * routine fetches Zibbo's bundles and opens the window, and unloading closes it, stops the sounds
 * and reports the stay, counted from the time noted at the start.
 */
#include "nimbra/playground/wardrobe/ZibboHomeScene.h"

#include "nimbra/delivery/CourseDownload.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/learner/Analytics.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/playground/FirstVisit.h"
#include "nimbra/playground/wardrobe/UISkinManager.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {

void ZibboHomeScene::Loaded() {
  NeedDownloadScene::Loaded();
  enterTime = UserDataManager::TimeStamp();
}

Routine ZibboHomeScene::Download() {
  CourseDownload download;
  co_await download.Show(LoadUIType::Pay);
  FileList files;
  DataTransTool::AddZibboBundles(files);
  download.Add(files);
  co_await download.Fetch(CourseDownload::Measure::Progress, CourseDownload::OnFailure::GoOn);
  const bool first = co_await IsFirstVisit("enter_ZibboHome");
  co_await EndOfFrame();

  const auto window = UIManager::S().OpenUIPanelAsync<UISkinManager>(RenderType::AutoScale);
  co_await window;
  window.Panel()->FirstEnterSkin(
      first, {this, [this] { StartRoutine(RecordVisit("enter_ZibboHomeFinish")); }});
  // The download display goes last, after the window is open and has been told whether this is a
  // first visit, so the child doesn't see the empty scene in between.
  co_await download.Hide();
}

void ZibboHomeScene::Unload() {
  UIManager::TryClose<UISkinManager>();
  AudioManager::S().StopAllSoundEffect();
  AudioManager::S().StopZibbo();
  Analytics::CosplayStayInfo(bType == BackType::LobbyScene, enterTime);
}

}  // namespace nimbra
