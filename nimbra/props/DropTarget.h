#pragma once

#include "engine/core/Fields.h"
#include "nimbra/props/TouchItem.h"

namespace nimbra {

// A place that a `TouchItem` can be dropped on. It reaches as far as the graphics that take presses
// on its object and below it, an item that lies in it included. One without any is told in the log
// when an item falls beside all targets.
class DropTarget : public Component {
 public:
  void Describe(Fields& fields) override { fields("TheIndex", TheIndex)("CanEnter", CanEnter); }

  int TheIndex = 0;      // for its owner
  bool CanEnter = true;  // false: items pass over it unnoticed

  TouchItem* CurrentDragGo() const { return item_; }  // the item above it

 protected:
  virtual bool Accepts(const TouchItem&) const { return CanEnter; }
  virtual void EnterDeal(TouchItem&) {}
  virtual void ExitDeal() {}  // also after a drop, and when the drag is cut off

 private:
  friend class TouchItem;

  void Enter(TouchItem& item) {
    item_ = &item;
    EnterDeal(item);
  }
  void Leave(const TouchItem& item) {
    if (item_ != &item) return;  // the other hand's is over it now
    item_ = nullptr;
    ExitDeal();
  }

  Ref<TouchItem> item_;
  bool toldBare_ = false;
};

// The playground's name for it.
using TargetBaseLobby = DropTarget;

}  // namespace nimbra
