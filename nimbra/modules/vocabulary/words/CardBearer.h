#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// For a bird that sits on a card: it beats its wings while the card travels, as if it carried it.
class CardBearer final : public Component {
 private:
  void OnLateUpdate() override;

  Vec3 seen_{0};  // where the card was
  double landed_ = 0;
};

}  // namespace nimbra
