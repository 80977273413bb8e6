#pragma once

#include "nimbra/games/vehicles/TrainGame.h"

namespace nimbra {

// For the youngest: the second train brings the words as photos.
class TrainGameLessonModule_L0 final : public TrainGame {
 public:
  TrainGameLessonModule_L0() : TrainGame({"TrainWord_LV0", CargoCard::Look::Live}) {}
};

}  // namespace nimbra
