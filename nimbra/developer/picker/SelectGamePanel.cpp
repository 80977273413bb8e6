/*
 * Builds one operation for each row of a table of games, and writes the chosen game's type,
 * category and JSON address into two singletons for later readers. Choosing a game closes the
 * panel without opening another, while the back operation opens the mode panel first.
 */
#include "nimbra/developer/picker/SelectGamePanel.h"

#include <algorithm>

#include "engine/core/Fields.h"
#include "nimbra/developer/picker/SelectModePanel.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"

namespace nimbra {
namespace {

struct Game {
  E_GAME_TYPE type;
  const char* operation;
  const char* json;
  E_COURSE_TYPE category;
};

using enum E_GAME_TYPE;
constexpr E_COURSE_TYPE kBook = E_COURSE_TYPE::Reading, kWords = E_COURSE_TYPE::Vocabulary;

// clang-format off
constexpr Game kGames[] = {
    {RectPuzzle,          "OnRectPuzzleClick",       "/Json/RectPuzzle.json",          kBook},
    {CirclePuzzle,        "OnCirclePuzzleClick",     "/Json/CirclePuzzle.json",        kWords},
    {SentenceGame,        "OnSentenceGameClick",     "/Json/SentenceGame.json",        kBook},
    {TurnOverWordGame,    "OnTurnOverWordGameClick", "/Json/TurnOverGame.json",        kWords},
    {VocabularyTrainGame, "OnVocabularyTrainClick",  "/Json/VocabularyTrainGame.json", kWords},
};
// clang-format on

}  // namespace

void SelectGamePanel::Describe(Fields& fields) {
  for (const Game& game : kGames) {
    // The type is captured by value and the row is looked up again in Choose, so a new row in the
    // table is enough to add an operation.
    fields.Operation(game.operation, [this, type = game.type] { Choose(type); });
  }
  fields.Operation("OnBackButtonClick", [this] {
    UIManager::S().OpenUIPanel<SelectModePanel>();
    Close();
  });
}

void SelectGamePanel::Choose(E_GAME_TYPE type) {
  SelectLessonsManager::S().GameType = type;
  const Game* game = std::ranges::find(kGames, type, &Game::type);
  const bool known = game != std::end(kGames);
  if (!known) LogInfo("Game type error!");
  // A type without a row, such as None, clears both values, so nothing of an earlier choice
  // remains. CirclePuzzle, for example, gives Vocabulary and the streaming path followed by
  // "/Json/CirclePuzzle.json".
  CourseCategory::S().CourseType = known ? game->category : E_COURSE_TYPE::None;
  CourseCategory::S().GameJsonUrl = known ? Platform().GetStreamingPath() + game->json : "";
  Close();
}

}  // namespace nimbra
