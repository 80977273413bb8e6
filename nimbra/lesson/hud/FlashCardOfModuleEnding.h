#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// The place for a module's word cards between its end and the next module. No lesson deals any at
// present, so showing them takes no time.
class FlashCardOfModuleEnding : public Component {
 public:
  void ShowCards(bool /*review*/, const Callback<>& callBack) { callBack(); }
  void ResetCards() { object->DestroyChildren(); }
};

}  // namespace nimbra
