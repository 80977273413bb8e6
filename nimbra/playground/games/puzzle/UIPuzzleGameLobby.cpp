#include "nimbra/playground/games/puzzle/UIPuzzleGameLobby.h"

#include <numeric>

#include "engine/core/Random.h"
#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"

namespace nimbra {

void UIPuzzleGameLobby::InitTemplate() {
  Bind(GameContent, "GameContent");
  Bind(Board, "Board");
  Bind(WordText, "WordText");
}

void UIPuzzleGameLobby::InitModel() {
  GameContent->SetLocalScale(GetBestFitScale(object, GameContent, {0.85f, 0.95f}));
  Board->Cut();
  Board->KeepPiecesWithin(object);
  for (JigsawPiece* piece : Board->Pieces) piece->JumpsToFinger = true;
  Board->CameHome.Add(this, [this] { MatchRecord(); });
  Board->Dropped.Add(this, [this](const Jigsaw::Drop& drop) { matchCall(drop.AnyRight()); });
}

void UIPuzzleGameLobby::SetContent(const std::string& url, const std::string& sentence,
                                   Callback<bool> callBack) {
  matchCall = std::move(callBack);
  WordText->SetText(Replace(Trim(sentence), "\n", " "));
  BookText = DecodeUtf8(WordText->GetText());
  Board->Show(DownloadManager::S().GetDownloadedImage(url));
  GameContent->SetActive(true);
}

// The pieces move on in one round, so none stays at home.
Routine UIPuzzleGameLobby::Disorganize() {
  std::vector<int> slots(Board->Count());
  std::iota(slots.begin(), slots.end(), 0);
  for (int i = Board->Count() - 1; i > 0; --i) std::swap(slots[i], slots[RandomInt(0, i)]);
  return Board->Scatter(slots, {.seconds = 0.1f, .gap = 0.02f, .ease = Ease::Linear});
}

void UIPuzzleGameLobby::MatchRecord() {
  const int blue = RoundToInt(1.0 * BookText.size() * Board->PiecesHome() / Board->Count());
  WordText->SetText(Format("<color=#00ACFF>{0}</color><color=#878787>{1}</color>",
                           EncodeUtf8(BookText.substr(0, blue)),
                           EncodeUtf8(BookText.substr(blue))));
}

}  // namespace nimbra
