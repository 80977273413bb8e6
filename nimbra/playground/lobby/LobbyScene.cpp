/*
 * Runs the playground from loading to leaving. Download fetches the lecture and its files and
 * hands over to GoToLobby, which opens the map and sets its callbacks. A tapped building leads to
 * OpenChooser and a chosen game to Play and EnterGame, where a GameRunner takes over. StopGame and
 * ReturnToMap lead through DoExitGame back to GoToLobby, so the map is set up again after a game.
 * The service's replies about tickets are kept in PlaygroundData, and Exited bars new games once
 * the goodbye has begun.
 */
#include "nimbra/playground/lobby/LobbyScene.h"

#include "engine/draw/Dissolve.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/CourseDownload.h"
#include "nimbra/delivery/screens/DownloadPanel.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Guid.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/Analytics.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/playground/FirstVisit.h"
#include "nimbra/playground/lobby/GameRunner.h"
#include "nimbra/playground/lobby/LobbyGame.h"
#include "nimbra/playground/lobby/PlayGroundGamePanel.h"
#include "nimbra/playground/lobby/PlayGroundPanel.h"
#include "nimbra/playground/lobby/UILobbyTeacher.h"
#include "nimbra/playground/lobby/UIPlayGroundNoTicket.h"
#include "nimbra/playground/lobby/UIPlayGroundPausePanel.h"
#include "nimbra/service/DataAPIManager.h"
#include "nimbra/service/NimbraApi.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {
namespace {

constexpr char kEnterEvent[] = "enter_playground";
constexpr int kGamesBeforeExitHint = 3;

Ref<PlayGroundPanel> Map() { return UIManager::TryGetUI<PlayGroundPanel>(); }
Ref<PlayGroundGamePanel> Chooser() { return UIManager::TryGetUI<PlayGroundGamePanel>(); }

void PlayPlaygroundBGM() { AudioManager::S().PlayBGM("PlayGroundBM", 0.2f); }

// An empty type finds nothing, even if a game in the config has an empty type itself. The result
// points into `config` and must not outlive it.
const Lecture::GameConfig* FirstGame(const Lecture::LobbyConfig& config, std::string_view type) {
  const auto game = std::ranges::find(config.games(), type, &Lecture::GameConfig::type);
  return type.empty() || game == config.games().end() ? nullptr : &*game;
}

}  // namespace

// --- Coming and going ---

Routine LobbyScene::Download() {
  teacher = SceneObject::Make("LobbyTeacher")->Add<LobbyTeacher>();
  CourseDownload download;
  co_await ApplicationManager::S().RefreshTeacher();
  co_await EndOfFrame();
  co_await download.Show(LoadUIType::Pay);
  co_await download.Read(Url, LobbyData);
  // The scene may have ended while the lecture was being read, so nothing of it is used before
  // this test.
  if (!Alive()) co_return;

  FileList files;
  LectureDataParser::ParseNeedToDownLoadFile(LobbyData, files);
  DataTransTool::AddZibboBundles(files);
  download.Add(files);
  co_await download.Fetch(CourseDownload::Measure::Files, CourseDownload::OnFailure::GoOn);
  // Must be known before GoToLobby, which shows the first-visit guidance by it.
  IsFirstEnter = co_await IsFirstVisit(kEnterEvent);
  co_await NextFrame();
  if (download.ExitIfFailed()) co_return;

  RPC::PlaygroundEvent_Request start;
  start.set_id(NewGuid());
  start.set_event_id("start");
  start.set_playground_id(LobbyData.id());
  NimbraApi::Nimbra_Playground_Event::CreateQuery()->SendRequest(DataAPIManager::S(), start);
  co_await GoToLobby();

  PlayPlaygroundBGM();
  // The flag is used up here: a child who comes from the wardrobe gets the idle in place of the
  // welcome.
  if (std::exchange(FromZibboSystem, false)) {
    mascot.PlayZibboState("playground_idle");
  } else {
    mascot.PlayZibboState("playground_start", "welcome");
  }
  UIManager::TryClose<DownloadPanel>();
  // Set only after GoToLobby has run, because a time of 0 tells it that this is the first opening
  // of the map and that no dissolve is needed.
  enterTime = UserDataManager::TimeStamp();
}

void LobbyScene::ExitPlayGround() {
  // A second tap on the exit finds the flag set and does nothing, so the goodbye and the leaving
  // happen once.
  if (std::exchange(Exited, true)) return;
  const float goodbye =
      mascot.PlayZibboState("playground_end", RandomInt(0, 2) ? "byebye" : "beybey_01");
  // Leaves when the goodbye has been spoken. Without a mascot the length is 0, so there is nothing
  // to wait for.
  DelayReal(goodbye, [this] { ApplicationManager::S().ExitLesson(LobbyData.course_name()); });
}

void LobbyScene::Unload() {
  // The runner is destroyed directly; StopGame would also start the way back to the map, which is
  // being closed here.
  if (Runer) Runer->Destroy();
  if (teacher) teacher->Rest();
  UIManager::TryClose<UIPlayGroundPausePanel>();
  UIManager::S().CloseAllButNotices();  // a live class may be about to begin
  AudioManager::S().StopZibbo();
  Analytics::PlayGroundStayInfo(enterTime);
}

// --- The map ---

Routine LobbyScene::GoToLobby() {
  const auto tickets = NimbraApi::Nimbra_Query_Playround_Ticket::CreateQuery();
  tickets->SetCallBack(this, [this](const auto* reply) { SetPlaygroundData(reply); });
  co_await SendWithWait(tickets, DataAPIManager::S());
  if (enterTime) DissolveScreen();  // the first time, the loading screen covers it
  co_await UIManager::S().OpenUIPanelAsync<PlayGroundPanel>(RenderType::AutoScale);

  const Ref<PlayGroundPanel> map = Map();
  map->SetMessage(LobbyData);
  map->SetTickData(Tickets());
  map->OnShowPanelCallBack = {this, [this](bool show) {
                                mascot.PlayZibboState(
                                    show ? "playground_lesson" : "playground_idle",
                                    show ? "today_project" : "");
                              }};
  map->ShowArrow(LobbyData, NewType);
  if (IsFirstEnter) map->DealFirstLeadMask();
  // The count starts again once the hint is shown, so after 3 games it takes 3 more to bring it
  // back.
  if (PlayedGameCount >= kGamesBeforeExitHint) {
    map->ShowExitInfo();
    PlayedGameCount = 0;
  }

  const auto visit = NimbraApi::nimbra_playground_misc_event_get::CreateQuery();
  co_await SendWithWait(visit->AddParam("event_type", kEnterEvent), DataAPIManager::S());
  map->SetTickData(Tickets());
  co_await mascot.ShowZibbo();

  // The handlers are set after the mascot has been loaded, and the map takes taps last of all, so
  // no tap can arrive before there is something to answer it.
  map->OnSelectedGame = {this, [this](LobbyGameType building) { OpenChooser(building); }};
  map->OnEixt = {this, [this] { ExitPlayGround(); }};
  map->OnTouchZibbo = {this, [this] { mascot.TouchZibbo(); }};
  map->TakeTaps();
}

// A 0 can mean that no tickets are left or that the last call failed. Play therefore looks at
// PlaygroundData itself before it turns a child away.
int LobbyScene::Tickets() const {
  return PlaygroundData ? PlaygroundData->playground_ticket().num() : 0;
}

void LobbyScene::SetPlaygroundData(const RPC::Playground_Response* reply) {
  // A failed call clears the data rather than keeping an old count. The open map is not touched
  // then and goes on showing its last number.
  PlaygroundData = reply ? std::optional(*reply) : std::nullopt;
  if (reply && Map()) Map()->SetTickData(Tickets());
}

void LobbyScene::OpenChooser(LobbyGameType building) {
  AudioManager::S().PlayAudioClip("Playground/BuildingClick");
  std::vector<SelectIconData> entries;
  // An attraction is offered with the first game of its main type, or else of its `otherwise`
  // type. If the config has neither, it is left out, and a building left with no entries sends the
  // child straight back to the map.
  for (const Attraction& attraction : kAttractions) {
    const Lecture::GameConfig* game = FirstGame(LobbyData.config(), attraction.type);
    if (!game) game = FirstGame(LobbyData.config(), attraction.otherwise);
    if (game && attraction.building == building)
      entries.push_back({game, attraction.sound, attraction.title});
  }
  if (entries.empty()) return Map()->BackPlayGround();

  Map()->DealTitleImagePanel(false);
  const Ref chooser = UIManager::S().OpenUIPanel<PlayGroundGamePanel>(RenderType::AutoScale);
  if (!chooser) return BackOnTheMap();
  // TargetName is emptied as it is handed over, so it counts for this one chooser and not for the
  // next.
  chooser->SetMessage(entries, std::to_string(Tickets()), mascot, NewType,
                      std::exchange(Map()->TargetName, ""));
  chooser->OnClickClose = {this, [this] { BackOnTheMap(); }};
  chooser->PlayAction = {this, [this](const Lecture::GameConfig& config) { Play(config); }};
}

void LobbyScene::BackOnTheMap() {
  Map()->BackPlayGround();
  Map()->DealTitleImagePanel(true);
  AudioManager::S().StopZibbo();
  mascot.PlayZibboState("playground_idle");
}

// --- Games ---

void LobbyScene::Play(const Lecture::GameConfig& config) {
  if (Exited) return;
  // The first game chosen ends the first visit: the flag is cleared, so the event is recorded once
  // and the guidance does not return with the next map.
  if (std::exchange(IsFirstEnter, false)) StartRoutine(RecordVisit("enter_playgroundFinish"));

  // Without the service's word on the tickets, the child may play.
  if (PlaygroundData && PlaygroundData->has_playground_ticket() && Tickets() < 1) {
    mascot.PlayZibboState("playground_no_ticket", "no_tickets");
    // At exactly 0 the no-ticket dialog opens. A count below 0 is refused as well, but then the
    // chooser just stays open.
    return Tickets() == 0 ? ShowNoTicket() : Chooser()->StayOpen();
  }
  // EnterGame gives null for an unknown type or while another game runs; the chooser then stays
  // for another choice.
  if (!EnterGame(config)) Chooser()->StayOpen();
  AudioManager::S().StopZibbo();
}

void LobbyScene::ShowNoTicket() {
  DissolveScreen();
  const Ref dialog = UIManager::S().OpenUIPanel<UIPlayGroundNoTicket>(RenderType::AutoScale);
  if (!dialog) return Chooser()->StayOpen();
  dialog->SetTicket("0");
  dialog->ExitClickAction = {this, [this] { ExitPlayGround(); }};
  dialog->BackClickAction = {this, [this] {
                               DissolveScreen();
                               UIManager::TryClose<UIPlayGroundNoTicket>();
                               UIManager::TryClose<PlayGroundGamePanel>();
                               BackOnTheMap();
                             }};
}

LobbyGame* LobbyScene::EnterGame(const Lecture::GameConfig& config) {
  Print("Enter game ");
  const std::shared_ptr<LobbyGame> game = LobbyGame::GetLobbyGame(config, *this);
  if (!game) return nullptr;
  // One game at a time. The runner destroys itself at the end of its game, which empties this Ref
  // and lets the next one in.
  if (Runer) {
    PrintWarnning("game is runing");
    return nullptr;
  }
  // The runner gets the game too, but the scene needs its own hold on it, since DoExitGame still
  // has to call OnExit.
  CurrentGame = game;
  Runer = object->Add<GameRunner>();
  Runer->StartRunGame(game, *this);
  return game.get();
}

Wait LobbyScene::QueryEnd(const RPC::PlaygroundEnd_Request& post, Callback<bool, int> callBack) {
  // `callBack` is captured by value, because the reply comes after this method has returned. The
  // tickets are updated before it is called, so it already sees the new count. A failed call
  // reports false and 0 stars.
  const auto heard = [this, callBack](const RPC::Playground_Response* reply) {
    SetPlaygroundData(reply);
    callBack(reply != nullptr, reply ? reply->zibbo_ticket().star_delta() : 0);
  };
  return SendWithWait(NimbraApi::Nimbra_Playground_End::CreateQuery(), DataAPIManager::S(), post,
                      {this, heard});
}

void LobbyScene::StopGame() {
  if (!Runer) return;
  // The runner stops first, so that the game does not go on while its windows, recording and
  // sounds are taken away.
  Runer->Stop();
  UIManager::TryClose<UILobbyTeacher>();
  UIManager::TryClose<UIPlayGroundPausePanel>();
  UIManager::TryClose<PlayGroundGamePanel>();
  if (RecordManager* recorder = RecordManager::TryGet()) recorder->CancelRecord();
  // What the pause has paused would else go on with the next "continue".
  AudioManager::S().StopAllSound();
  ReturnToMap();
}

// Moving the game out empties CurrentGame, and the routine's own parameter keeps it alive until
// OnExit is over. Call it once for each game entered, as DoExitGame needs a game that is not null.
void LobbyScene::ReturnToMap() { StartRoutine(DoExitGame(std::move(CurrentGame))); }

Routine LobbyScene::DoExitGame(std::shared_ptr<LobbyGame> game) {
  Print("Exit game {0}", game->ToString());
  teacher->Rest();
  co_await EndOfFrame();
  // The map opens before OnExit closes the game's window, so the window stays behind it until the
  // map is ready.
  co_await GoToLobby();
  co_await game->OnExit();

  // The game's window may have started these while the map was on its way.
  AudioManager::S().StopAllSoundEffect();
  EffectManager::S().StopAllEffects();
  PlayPlaygroundBGM();
  mascot.PlayZibboState("playground_idle");
}

}  // namespace nimbra
