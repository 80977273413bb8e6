#pragma once

#include "nimbra/games/puzzle/TimedPuzzle.h"
#include "nimbra/props/jigsaw/Jigsaw.h"

namespace nimbra {

// The pieces lie tilted in the tray, and may be put into any slot. Once the tray is empty, those in
// wrong slots wag now and then.
class RectPuzzleTest final : public TimedPuzzle {
 public:
  void Describe(Fields& fields) override;
  void SetPuzzle(const std::shared_ptr<Texture>& picture) override;

  Ref<Text> Sentence;

 private:
  void Link() override;
  void Loosen(int piece, SceneObject& cell) override;
  void Launch(int piece, SceneObject& cell, float seconds) override;
  void WhileOpen() override;

  Ref<Jigsaw> Cuts;
  double SetTime = 0;  // the real time of the last wag or drop
};

}  // namespace nimbra
