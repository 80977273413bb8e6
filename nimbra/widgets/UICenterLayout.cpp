/*
 * Lets a row of items be dragged and snaps one of them to the middle, which is the anchored
 * position 0. A drag shifts and resizes the items directly; its end picks the nearest and goes
 * through SetIndex, where ChangeCenter settles the index and ShowCenter places the row. The items
 * are those found by the last ReCalLayout, so later children need another call.
 */
#include "nimbra/widgets/UICenterLayout.h"

#include <limits>

#include "engine/core/Fields.h"

namespace nimbra {
namespace {

constexpr float kUnitsPerPixel = 1.5f;
constexpr float kSnapSeconds = 0.2f;

// Stays on an item while it glides to its place, in real time.
class MoveToTarget : public Component {
 public:
  static void Stop(SceneObject& item) {
    if (const auto running = item.Get<MoveToTarget>()) running->Destroy();
  }
  static void Begin(SceneObject& item, Vec2 size, Vec2 pos) {
    // Two glides on one item would pull it to different places.
    Stop(item);
    auto* move = item.Add<MoveToTarget>();
    move->size_ = size;
    move->pos_ = pos;
  }

 private:
  void OnStart() override { StartRoutine(Glide(object->SizeDelta(), object->AnchoredPosition())); }

  Routine Glide(Vec2 fromSize, Vec2 fromPos) {
    // The lambda may capture by reference, because the parameters live in the coroutine's frame
    // until the glide is over.
    co_await OverReal(kSnapSeconds, [&](float share) {
      const float eased = glm::smoothstep(0.0f, 1.0f, share);
      object->SetSizeDelta(glm::mix(fromSize, size_, eased));
      object->SetAnchoredPosition(glm::mix(fromPos, pos_, eased));
    });
    Destroy();
  }

  Vec2 size_{0};
  Vec2 pos_{0};
};

float DistanceFromMiddle(const SceneObject& item) { return glm::length(item.AnchoredPosition()); }

}  // namespace

void UICenterLayout::Describe(Fields& fields) {
  fields("Padding", Padding)("CellMax", CellMax)("CellMin", CellMin)("onEndDrag", onEndDrag);
}

void UICenterLayout::ReCalLayout() {
  listOfChild.clear();
  for (SceneObject* child : object->Children()) {
    if (child->IsActive()) listOfChild.emplace_back(child);
  }
  // Set directly, so the veto is not asked about a fresh layout.
  centerIndex_ = 0;
  ShowCenter(false);
}

void UICenterLayout::SetIndex(int index, bool quickly) {
  if (index >= 0 && index < std::ssize(listOfChild)) ChangeCenter(index);
  ShowCenter(!quickly);
}

// The new index is in place while `allows` runs, so a callback that reads CenterIndex sees it.
// After a refusal SetIndex still calls ShowCenter, which brings the items back around the old
// centre.
void UICenterLayout::ChangeCenter(int index) {
  const int old = std::exchange(centerIndex_, index);
  const auto [owner, allows] = OnCenterIndexChanged;
  if (index != old && owner && allows && !allows(old, index)) centerIndex_ = old;
}

void UICenterLayout::ShowCenter(bool animated) {
  for (int i = 0; i < std::ssize(listOfChild); ++i) {
    SceneObject* item = listOfChild[i];
    if (!item) continue;
    const Vec2 size = i == centerIndex_ ? CellMax : CellMin;
    // With a CellMin width of 300, no padding and item 1 in the centre, items 0 to 2 stand at
    // -300, 0 and 300.
    const Vec2 pos(CellMin.x * (i - centerIndex_) - Padding.left, 0);
    if (animated) {
      MoveToTarget::Begin(*item, size, pos);
    } else {
      MoveToTarget::Stop(*item);
      item->SetSizeDelta(size);
      item->SetAnchoredPosition(pos);
    }
  }
}

void UICenterLayout::OnDrag(PointerEvent& event) {
  if (!dragging_) return;
  // At least 1, so that the division below never meets a zero. With a CellMin of 300 by 300 the
  // reach is about 424, and an item 212 from the middle is halfway between both sizes.
  const float reach = std::max(glm::length(CellMin), 1.0f);
  for (const auto& item : listOfChild) {
    if (!item) continue;
    item->SetAnchoredPosition(item->AnchoredPosition() + Vec2(kUnitsPerPixel * event.delta.x, 0));
    item->SetSizeDelta(Lerp(CellMax, CellMin, DistanceFromMiddle(*item) / reach));
  }
}

void UICenterLayout::OnEndDrag(PointerEvent&) {
  if (!std::exchange(dragging_, false)) return;
  int nearest = centerIndex_;
  float least = std::numeric_limits<float>::max();
  for (int i = 0; i < std::ssize(listOfChild); ++i) {
    // On a tie the earlier item wins.
    if (!listOfChild[i] || DistanceFromMiddle(*listOfChild[i]) >= least) continue;
    least = DistanceFromMiddle(*listOfChild[i]);
    nearest = i;
  }
  // The index is settled before onEndDrag tells the listeners, though the items may still be
  // gliding.
  SetIndex(nearest);
  onEndDrag();
}

}  // namespace nimbra
