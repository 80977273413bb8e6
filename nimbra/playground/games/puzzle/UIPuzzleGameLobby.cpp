#include "nimbra/playground/games/puzzle/UIPuzzleGameLobby.h"

#include "engine/core/InTurn.h"
#include "engine/core/Random.h"
#include "engine/draw/Dissolve.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/learner/UserDataManager.h"

namespace nimbra {
namespace {

constexpr float kBetweenFidgets = 1.4f;
constexpr float kFidget = 40;  // of `StartShake`

}  // namespace

void UIPuzzleGameLobby::InitTemplate() {
  Bind(GameContent, "GameContent");
  Bind(Board, "Board");
  Bind(WordText, "WordText");
  Bind(Watchers, "Watchers");
}

void UIPuzzleGameLobby::InitModel() {
  FitToScreen(this, {GameContent}, [this] {
    GameContent->SetLocalScale(GetBestFitScale(object, GameContent, {0.85f, 0.95f}));
    Watchers->SetActive(!OnPad());  // there the board needs their room
  });
  Board->Cut();
  Board->KeepPiecesWithin(object);
  for (JigsawPiece* piece : Board->Pieces) piece->JumpsToFinger = piece->DropsWhenCutOff = true;
  Board->CameHome.Add(this, [this] { MatchRecord(); });
  Board->Dropped.Add(this, [this](const Jigsaw::Drop& drop) {
    // Who was called away has made no mistake.
    if (drop.AnyRight() || !drop.piece.WasCutOff()) matchCall(drop.AnyRight());
  });
}

void UIPuzzleGameLobby::SetContent(const std::string& url, const std::string& sentence,
                                   Callback<bool> callBack) {
  Dissolve(GameContent);
  matchCall = std::move(callBack);
  WordText->SetText(Replace(Trim(sentence), "\n", " "));
  BookText = DecodeUtf8(WordText->GetText());
  Board->Show(DownloadManager::S().GetDownloadedImage(url));
  GameContent->SetActive(true);
  cuts_ = StartRoutine(Board->ShowCuts());
}

Routine UIPuzzleGameLobby::Disorganize() {
  cuts_.Stop();
  fidgeting_.Stop();
  fidgeting_ = StartRoutine(Fidget());
  const std::vector<int> slots = Derange(Indexes(Board->Count()));
  return Board->Scatter(slots, {.seconds = 0.1f, .gap = 0.02f, .ease = Ease::Linear});
}

// While none is in the hand, one piece after the other wants to go home.
Routine UIPuzzleGameLobby::Fidget() {
  for (size_t turn = 0;; ++turn) {
    co_await Seconds(kBetweenFidgets);
    Refs<JigsawPiece> astray = Board->Pieces;
    std::erase_if(astray, [](const auto& piece) { return piece->IsHome(); });
    if (astray.empty()) co_return;
    if (std::ranges::none_of(astray, &JigsawPiece::IsDraging))
      InTurn(astray, turn)->StartShake(kFidget);
  }
}

// The watchers cheer with the child.
void UIPuzzleGameLobby::MatchRecord() {
  for (SkeletonView* watcher : Watchers->FindAllBelow<SkeletonView>())
    watcher->PlayThenLoop("cheer", "idle");
  const int blue = RoundToInt(1.0 * BookText.size() * Board->PiecesHome() / Board->Count());
  WordText->SetText(Format("<color=#00ACFF>{0}</color><color=#878787>{1}</color>",
                           EncodeUtf8(BookText.substr(0, blue)),
                           EncodeUtf8(BookText.substr(blue))));
}

}  // namespace nimbra
