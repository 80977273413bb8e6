#pragma once

#include "nimbra/props/TouchItem.h"

namespace nimbra {

// An item that is tapped and never moves.
class JustClickBase : public TouchItem {
 public:
  JustClickBase() { Movable = false; }

  bool& CanClick = CanDrag;
  bool IsRight = false;
  int Index = 0;
  Callback<JustClickBase*> ClickAction;

 protected:
  void OnTapped() override { ClickAction(this); }
};

}  // namespace nimbra
