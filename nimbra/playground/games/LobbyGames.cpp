// Every game that a playground may name.
#include "nimbra/framework/Logger.h"
#include "nimbra/playground/games/beach/SandyBeachGameLobby.h"
#include "nimbra/playground/games/drum/DrumGameLobby.h"
#include "nimbra/playground/games/fire/FirefightingGameLobby.h"
#include "nimbra/playground/games/ghost/GhostGameLobby.h"
#include "nimbra/playground/games/laundry/WashClothesLobby.h"
#include "nimbra/playground/games/plane/PlaneTransportationGameLobby.h"
#include "nimbra/playground/games/puzzle/PuzzleGameLobby.h"
#include "nimbra/playground/games/run/ZibboRunGameLobby.h"
#include "nimbra/playground/games/soda/SodaGameLobby.h"
#include "nimbra/playground/games/train/TrainGameLobby.h"
#include "nimbra/playground/lobby/LobbyScene.h"

namespace nimbra {
namespace {

// One row of the table: a game type, one of its versions, and the function that makes it.
// GetLobbyGame compares TypeName with the config's type() and Type with its session_version(); an
// empty Type marks the plain version.
struct LobbyGameAttribute {
  std::string_view TypeName;  // "session_name"
  std::string_view Type;      // "session_version"
  // A plain function pointer lets the table be constexpr, and a game object is made only for the
  // chosen row.
  std::shared_ptr<LobbyGame> (*make)();
};

// Gives the game classes one common signature, returning each as a shared LobbyGame, so that they
// fit the same table column.
template <class Game>
std::shared_ptr<LobbyGame> Make() {
  return std::make_shared<Game>();
}

// A type's plain version comes first.
// clang-format off
constexpr LobbyGameAttribute kGames[] = {
    {"DrumGame",         "",   Make<DrumGameLobby>},
    {"FireFightingGame", "",   Make<FirefightingGameLobby>},
    {"FireFightingGame", "L0", Make<FirefightingGameLobby_L0>},
    {"GhostGame",        "",   Make<GhostGameLobby>},
    {"WashClothes",      "",   Make<WashClothesLobby>},
    {"ZibboRunGame",     "",   Make<ZibboRunGameLobby>},
    {"ZibboRunGame",     "L0", Make<ZibboRunGameLobby_L0>},
    {"PuzzleGame",       "",   Make<PuzzleGameLobby>},
    {"SandyBeach",       "",   Make<SandyBeachGameLobby>},
    {"SodaGame",         "",   Make<SodaGameLobby>},
    {"PlaneGame",        "",   Make<PlaneTransportationGameLobby>},
    {"TrainGame",        "",   Make<TrainGameLobby>},
};
// clang-format on

}  // namespace

std::shared_ptr<LobbyGame> LobbyGame::GetLobbyGame(const Lecture::GameConfig& config,
                                                   LobbyScene& scene) {
  const LobbyGameAttribute* chosen = nullptr;
  for (const LobbyGameAttribute& row : kGames) {
    // The first row of the type is taken whatever its version, and a later one replaces it only on
    // an exact match. For ZibboRunGame with version L0 the plain row is chosen first and the L0
    // row then takes over; with a version the table lacks, the plain one stays. The order of the
    // rows matters for this reason.
    if (row.TypeName == config.type() && (!chosen || row.Type == config.session_version()))
      chosen = &row;
  }
  if (!chosen) {
    PrintError("No found by {0}", config.type());
    // An unknown type yields null, which callers have to allow for.
    return nullptr;
  }
  const std::shared_ptr<LobbyGame> game = chosen->make();
  // ToString runs before Scene and Config are set, so it can't rely on them.
  Print("{0} of Type {1}", chosen->TypeName, game->ToString());
  game->Scene = &scene;
  game->Config = config;
  return game;
}

}  // namespace nimbra
