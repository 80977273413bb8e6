#pragma once

#include "nimbra/games/vehicles/VocabularyTrainGameModule.h"

namespace nimbra {

// The teacher names the cars' words one after the other, each anew for as long as it takes, and
// every train has four pictures.
class VocabularyTrainGameModule_Listening final : public VocabularyTrainGameModule {
 public:
  VocabularyTrainGameModule_Listening()
      : VocabularyTrainGameModule({"TrainGame_Listening", true, 4}) {}
};

}  // namespace nimbra
