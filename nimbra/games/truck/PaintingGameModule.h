/*
 * Sets up the truck game with three pictures a round, at least two pages, and the course of play
 * without `levelOne`.
 */
#pragma once

#include "nimbra/games/truck/PaintingTruckGame.h"

namespace nimbra {

class PaintingGameModule final : public PaintingTruckGame {
 public:
  PaintingGameModule()
      : PaintingTruckGame({.pictures = 3,
                           .fewestPages = 2,
                           .hand = {"PaintingGame", 1, 3},
                           .pileStep = 35,
                           .levelOne = false}) {}
};

}  // namespace nimbra
