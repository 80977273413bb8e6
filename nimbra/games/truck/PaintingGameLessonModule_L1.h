/*
 * Sets up the truck game with two pictures a round, content with a single page, and with the
 * `levelOne` course of play.
 */
#pragma once

#include "nimbra/games/truck/PaintingTruckGame.h"

namespace nimbra {

class PaintingGameLessonModule_L1 final : public PaintingTruckGame {
 public:
  PaintingGameLessonModule_L1()
      : PaintingTruckGame({.pictures = 2,
                           .fewestPages = 1,
                           .hand = {"PaintingGame_LV1", 6},
                           .pileStep = 30,
                           .levelOne = true}) {}
};

}  // namespace nimbra
