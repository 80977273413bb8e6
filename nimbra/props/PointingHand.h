#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// The hand that comes, taps twice on the place where it stands, and goes. A screen puts it into an
// item, which it then follows: `<Props.PointingHand name="Hand" at="40,-30"/>`
class PointingHand final : public Component {
 public:
  static PointingHand* Make(SceneObject* item);

  Completion ShowLead(bool loop = false);  // from the beginning; complete after one showing
  void StopLead();
  bool IsShowing() const { return object->IsActive(); }
};

}  // namespace nimbra
