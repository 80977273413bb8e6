#pragma once

#include "nimbra/props/TouchItem.h"

namespace nimbra {

// A picture that a press makes twice as large, and the next one small again. Its first child, a
// mark that says so, is hidden meanwhile.
class Puzzle_ShowBigImage final : public TouchItem {
 public:
  Puzzle_ShowBigImage() {
    CanDrag = true;
    Movable = false;
  }

 private:
  void OnPressed(PointerEvent&) override {
    Big = !Big;
    object->SetLocalScale(Big ? 2 : 1);
    Big ? object->MoveToLast() : object->MoveToFirst();
    object->Child(0)->SetActive(!Big);
  }

  bool Big = false;
};

}  // namespace nimbra
