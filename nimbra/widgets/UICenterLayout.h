#pragma once

#include <functional>
#include <vector>

#include "engine/ui/Pointer.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "nimbra/Engine.h"

namespace nimbra {

// A row of its active children that is dragged sideways. When it is let go, the item nearest to
// the middle snaps there and is the large one.
class UICenterLayout : public Component, public DragHandler {
 public:
  // Asked when the centre has just changed; false takes the change back.
  struct Veto {
    Ref<const Object> owner;
    std::function<bool(int old, int nIndex)> allows;
  };

  void Describe(Fields& fields) override;

  LayoutGroup::Padding Padding;  // only `left` counts: it shifts the row to the left
  Vec2 CellMax{400};
  Vec2 CellMin{300};  // its width is also the distance between the items
  Veto OnCenterIndexChanged;
  Event<> onEndDrag;

  // Takes in the children that are active now, and centres the first at once.
  void ReCalLayout();
  // An index out of range changes nothing, but still brings the items to their places.
  void SetIndex(int index, bool quickly = false);
  int CenterIndex() const { return centerIndex_; }

 private:
  void OnEnable() override { ReCalLayout(); }
  bool TakesDrags() const override { return listOfChild.size() > 1; }
  void OnBeginDrag(PointerEvent&) override { dragging_ = true; }
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent&) override;
  void ChangeCenter(int index);
  void ShowCenter(bool animated);

  Refs<SceneObject> listOfChild;
  int centerIndex_ = -1;
  bool dragging_ = false;
};

}  // namespace nimbra
