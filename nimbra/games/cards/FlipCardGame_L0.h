#pragma once

#include "nimbra/games/cards/FlipCardGame.h"

namespace nimbra {

// Always two deals: drawings, then photos.
class FlipCardGame_L0 final : public FlipCardGame {
 private:
  void OnInit() override {
    FlipCardGame::OnInit();
    GameCount = 2;
  }
  bool ShowsPhotos(int deal) const override { return deal > 0; }
};

}  // namespace nimbra
