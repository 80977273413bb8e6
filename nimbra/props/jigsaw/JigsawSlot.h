#pragma once

#include "engine/draw/Graphic.h"
#include "nimbra/props/DropTarget.h"
#include "nimbra/props/jigsaw/JigsawPiece.h"

namespace nimbra {

// A place of a `Jigsaw`, which holds one piece at most.
class JigsawSlot final : public DropTarget {
 public:
  void Describe(Fields& fields) override {
    DropTarget::Describe(fields);
    fields("Flash", Flash)("IsDown", IsDown)("Hollow", Hollow);
  }

  Ref<JigsawPiece> ChildItem;
  Ref<JigsawImage> Hollow;  // in the shape of its own piece
  Ref<Graphic> Flash;       // over its piece, and unseen: for a hint
  bool IsDown = false;      // it takes no piece: one that is dropped on it is out of the picture
};

}  // namespace nimbra
