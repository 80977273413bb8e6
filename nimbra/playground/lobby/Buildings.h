// Which game is played where on the map.
#pragma once

#include <array>
#include <string_view>

namespace nimbra {

enum class LobbyGameType { AriPort, Fireman, Museum, Stadium, Train, SandBeach };

struct Attraction {
  std::string_view type;  // a game's "session_name"
  LobbyGameType building;
  const char* sound;  // the mascot's introduction
  const char* title;  // also the name of its picture
  bool mayBeNew = false;
  std::string_view otherwise;  // a type that the chooser takes in its place
};

// In the order of the choosers.
// clang-format off
inline constexpr auto kAttractions = std::to_array<Attraction>({
    {"PlaneGame",        LobbyGameType::AriPort,   "AriPortIntroduce",     "Plane and Paintings"},
    {"FireFightingGame", LobbyGameType::Fireman,   "click_fire",           "I'm A Firefighter", false, "FireFightingGame_L0"},
    {"WashClothes",      LobbyGameType::Fireman,   "WashClothesIntroduce", "Laundry Game",      true},
    {"PuzzleGame",       LobbyGameType::Museum,    "MuseumIntroduce",      "Puzzle Game"},
    {"GhostGame",        LobbyGameType::Museum,    "MuseumIntroduce",      "Ghost Game"},
    {"ZibboRunGame",     LobbyGameType::Stadium,   "click_run",            "Zibbo Run",         true,  "ZibboRunGame_L0"},
    {"DrumGame",         LobbyGameType::Stadium,   "drum_Start",           "Drum Game",         true},
    {"TrainGame",        LobbyGameType::Train,     "click_train",          "Load It"},
    {"SandyBeach",       LobbyGameType::SandBeach, "SandBeach_Introduce",  "Clean the Beach",   true},
    {"SodaGame",         LobbyGameType::SandBeach, "SandBeach_Introduce",  "Soda Game",         true},
});
// clang-format on

}  // namespace nimbra
