#pragma once

#include <string>

#include "engine/core/Decoration.h"
#include "nimbra/games/kit/GameModule.h"
#include "nimbra/lesson/show/Garland.h"
#include "nimbra/props/jigsaw/Jigsaw.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// The playroom of the two puzzle games with a mascot.
class PuzzleRoom final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> EffectGo;  // for the last picture

  // That screen on a pad, its "_iphone" twin on a phone. Its parent becomes the game's content.
  SceneObject* MakeBoard(GameModule& game, const std::string& screen);

  Routine IntroduceGame(Ref<GameModule> game);
  void Rejoice();                    // once
  void Celebrate(GameModule& game);  // where the board was, below its pictures

 private:
  void TakePlaces(const Refs<SceneObject>& parts, const std::string& screen, SceneObject* room);

  Ref<SceneObject> PuzzleParent_ipad, PuzzleParent_iphone;
  Decoration<SceneObject> EmptyTray;  // of the room, below the board
  Ref<Garland> Line;                  // for the pictures at the end
  Ref<SkeletonView> ZibboSpine;
};

void ReportDrop(const Jigsaw::Drop& drop);  // to the host

}  // namespace nimbra
