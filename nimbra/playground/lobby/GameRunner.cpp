/*
 * Runs one game from the map and back. RunGame leads it through Play, which enters the game and
 * waits for its end, and ClaimReward, which reports the end and shows the result until it is
 * closed. WatchOver runs beside Play and stops a game that stands still. The fields finished and
 * gameStarTime collect what SendTrackEvent passes on, both after a full run and through Stop.
 */
#include "nimbra/playground/lobby/GameRunner.h"

#include "engine/draw/Dissolve.h"
#include "nimbra/course/Standstill.h"
#include "nimbra/framework/Guid.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/Analytics.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/playground/lobby/LobbyGame.h"
#include "nimbra/playground/lobby/LobbyScene.h"
#include "nimbra/playground/lobby/PlayGroundGamePanel.h"
#include "nimbra/playground/lobby/PlayGroundPanel.h"
#include "nimbra/playground/lobby/UILobbyTeacher.h"
#include "nimbra/playground/lobby/UIPlayGroundPausePanel.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {

using enum UILobbyTeacher::UIShowMode;

void GameRunner::StartRunGame(std::shared_ptr<LobbyGame> game, LobbyScene& scene) {
  Game = std::move(game);
  scene_ = &scene;
  StartRoutine(RunGame());
}

void GameRunner::Stop() {
  SendTrackEvent();
  Destroy();
}

Routine GameRunner::RunGame() {
  const RoutineHandle watch = StartRoutine(WatchOver());
  try {
    co_await Play();
    // The watch covers the game alone: ClaimReward may wait for a click as long as the child
    // likes.
    watch.Stop();
    co_await ClaimReward();
  } catch (const std::exception& error) {
    // Errors from the game and from the reward both end up here, so a game that throws isn't
    // counted as played.
    LogException(error);
    co_return scene_->StopGame();
  }

  ++scene_->PlayedGameCount;
  SendTrackEvent();
  Print("Game {0} on Exit", Game->Config.type());
  scene_->ReturnToMap();
  Destroy();
}

Routine GameRunner::WatchOver() {
  co_await Standstill();
  PrintWarnning("Game {0} is passed over: it has failed; the log says how", Game->Config.type());
  scene_->StopGame();
}

Routine GameRunner::Play() {
  UIManager& windows = UIManager::S();
  PlayGroundGamePanel* chooser = windows.GetUIPanel<PlayGroundGamePanel>();
  // Loading starts now and is awaited further down, so that it runs while the game is being
  // entered.
  const RoutineHandle loading = chooser ? chooser->StarLoad() : RoutineHandle();
  co_await scene_->mascot.PlayGameHideZibbo();
  co_await Seconds(1);

  DissolveScreen();
  windows.CloseUIPanel<PlayGroundPanel>();
  gameStarTime = UserDataManager::TimeStamp();
  Print("Game {0} on Enter", Game->Config.type());
  co_await Game->OnEnter();
  co_await scene_->teacher->TryToLoadTeacher(scene_->LobbyData.config(), Game->Config.teacher());
  const Ref<UILobbyTeacher> view = windows.GetUIPanel<UILobbyTeacher>();

  const auto opening = windows.OpenUIPanelAsync<UIPlayGroundPausePanel>(RenderType::Notify);
  co_await opening;
  if (UIPlayGroundPausePanel* pause = opening.Panel())
    pause->ExitAction = {scene_, [scene = scene_] { scene->StopGame(); }};

  co_await loading;
  // Closed only when its loading is through; by then the game has been entered and the pause panel
  // opened.
  windows.CloseUIPanel<PlayGroundGamePanel>();
  co_await NextFrame();
  view->ShowType(Teacher);
  co_await Game->OnUpdate();
}

Routine GameRunner::ClaimReward() {
  const Ref<UILobbyTeacher> view = UIManager::TryGetUI<UILobbyTeacher>();
  // Runs until the report gets through or the child gives up. A retry sets only clicked, so the
  // loop goes round again. Closing sets both and ends it, even after a failed report, and then
  // finished stays false.
  for (bool success = false; !success;) {
    view->ShowType(Query);
    UIManager::TryClose<UIPlayGroundPausePanel>();
    co_await Seconds(1);

    RPC::PlaygroundEnd_Request post;
    post.set_id(NewGuid());
    post.set_playground_id(scene_->LobbyData.id());
    post.set_session(Game->Config.type());
    post.set_content("{}");
    // The callbacks hold these locals by reference; the wait at the end of the loop keeps them
    // alive until a click.
    bool clicked = false;
    const Callback<> retry{this, [&] { clicked = true; }};
    const Callback<> close{this, [&] { success = clicked = true; }};
    co_await scene_->QueryEnd(post, {this, [&](bool ok, int starDelta) {
                                       finished = ok;
                                       if (!ok) return view->ShowType(OffLine, {}, retry, close);
                                       AudioManager::S().PlayAudioClip("AllModuleEnd_bgm");
                                       view->ShowType(WIN, close, {}, close, starDelta);
                                     }});
    // None right and three wrong is a good try; none of either is still well played.
    const bool allMissed = Game->RightClick == 0 && Game->WrongClick > 0;
    view->SetHeading(allMissed ? "Good try!" : "Well played!");
    co_await Until([&] { return clicked; });
  }
  view->ShowType(NONE);
}

void GameRunner::SendTrackEvent() const {
  Analytics::PlaygroundGameInfo(Game->Config.type(), finished, gameStarTime, Game->RightClick,
                                Game->WrongClick);
}

}  // namespace nimbra
