#include "nimbra/games/puzzle/PuzzleRoom.h"

#include "engine/motion/SkeletonView.h"
#include "engine/screen/Screen.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/learner/UserDataManager.h"

namespace nimbra {

void PuzzleRoom::Describe(Fields& fields) {
  fields("PuzzleParent_ipad", PuzzleParent_ipad)("PuzzleParent_iphone", PuzzleParent_iphone);
  fields("ZibboSpine", ZibboSpine)("EffectGo", EffectGo);
}

SceneObject* PuzzleRoom::MakeBoard(GameModule& game, const std::string& screen) {
  const bool pad = OnPad();
  SceneObject* parent = pad ? PuzzleParent_ipad : PuzzleParent_iphone;
  (pad ? PuzzleParent_iphone : PuzzleParent_ipad)->SetActive(false);
  FitToScreen(this, {parent}, [this, parent = Ref(parent)] {
    parent->SetLocalScale(GetBestFitScale(object, parent, {1, 1}));
  });
  game.ContentGO = parent;
  return Instantiate(pad ? screen : screen + "_iphone", parent);
}

Routine PuzzleRoom::IntroduceGame(Ref<GameModule> game) {
  ZibboSpine->object->SetActive(true);
  co_await ZibboSpine->Play("ruchang");
  const Completion calling = ZibboSpine->Play("jiaohua");
  co_await game->PlaySound("Zibbo/BMG_pintu", 0.5f);
  co_await calling;
  ZibboSpine->Play("Idle", true);
}

void PuzzleRoom::Rejoice() { ZibboSpine->PlayThenLoop("excited", "Idle"); }

Routine PuzzleRoom::Celebrate(Ref<GameModule> game) {
  ZibboSpine->Play("excited", true);
  co_await Seconds(game->PlayCheer(0.5f).seconds + 0.5f);
}

void ReportDrop(const Jigsaw::Drop& drop) {
  const JigsawPiece& piece = drop.piece;
  if (drop.other) {
    UserDataManager::S().SendPuzzleGameChange(piece.PieceIndex, drop.other->PieceIndex,
                                              piece.StartTime, piece.EndTime, drop.right,
                                              drop.otherRight);
  } else {
    UserDataManager::S().SendPuzzleGameFillBlank(piece.PieceIndex, piece.StartTime, piece.EndTime,
                                                 drop.right);
  }
}

}  // namespace nimbra
