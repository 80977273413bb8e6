#pragma once

#include "nimbra/games/vehicles/TrainGame.h"

namespace nimbra {

// Both trains bring the words' own cards.
class TrainGameLessonModule_L1 final : public TrainGame {
 public:
  TrainGameLessonModule_L1() : TrainGame({"TrainWord_LV1", CargoCard::Look::Animated}) {}
};

}  // namespace nimbra
