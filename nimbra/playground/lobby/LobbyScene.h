#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "nimbra/course/NeedDownloadScene.h"
#include "nimbra/playground/lobby/Buildings.h"
#include "nimbra/playground/lobby/LobbyMascot.h"
#include "nimbra/schema/Messages.h"
#include "nimbra/schema/RPCMessage.pb.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {

class GameRunner;
class LobbyGame;
class LobbyTeacher;

// The playground: the child picks a game on a map, pays a ticket for it and wins stars.
class LobbyScene final : public NeedDownloadScene<LobbyScene> {
 public:
  LobbyScene() : NeedDownloadScene("Empty") {}

  std::string Url;
  bool FromZibboSystem = false;  // from the wardrobe
  std::vector<std::string> NewType{"SodaGame"};
  Lecture::LobbyLecture LobbyData;
  std::optional<RPC::Playground_Response> PlaygroundData;  // nothing after a failed call
  int PlayedGameCount = 0;                                 // since the exit hint was last shown
  LobbyMascot mascot;
  Ref<LobbyTeacher> teacher;

  LobbyGame* EnterGame(const Lecture::GameConfig& config);  // null if none has started
  // `callBack` hears whether a reply came, and the stars won.
  Wait QueryEnd(const RPC::PlaygroundEnd_Request& post, Callback<bool, int> callBack);
  void StopGame();
  void ReturnToMap();
  void ExitPlayGround();

 private:
  Routine Download() override;
  void Unload() override;
  Routine GoToLobby();
  Routine DoExitGame(std::shared_ptr<LobbyGame> game);
  void OpenChooser(LobbyGameType building);
  void Play(const Lecture::GameConfig& config);
  void ShowNoTicket();
  void BackOnTheMap();
  void SetPlaygroundData(const RPC::Playground_Response* reply);
  int Tickets() const;

  std::shared_ptr<LobbyGame> CurrentGame;
  Ref<GameRunner> Runer;
  int64_t enterTime = 0;
  bool IsFirstEnter = false;
  bool Exited = false;
};

}  // namespace nimbra
