/*
 * Keeps a table's rows at a wanted count by cloning the container's first child, the hidden
 * template that an `Init` has to find first. `SetCount` then forgets dead rows, shows, hides or
 * destroys the others, and lets `AddRow` make the missing ones.
 */
#include "nimbra/widgets/UUITableManager.h"

#include <stdexcept>

#include "engine/io/Format.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "nimbra/widgets/UICenterLayout.h"

namespace nimbra {
namespace {

// Holds a row on its object, whose memory stays until the end of the frame in which it goes.
struct RowKeeper : Component {
  std::unique_ptr<UUITableItem> row;
};

}  // namespace

void RowTable::Init(SceneObject* root) {
  if (!root || !root->Child(0)) throw std::runtime_error("Can't init table from a empty root!");
  templet_ = root->Child(0);
  templet_->SetActive(false);
}

void RowTable::InitFromGrid(LayoutGroup* grid) {
  currentGrid_ = grid;
  Init(grid ? grid->object : nullptr);
}

void RowTable::InitFromLayout(UICenterLayout* layout) { Init(layout ? layout->object : nullptr); }

void RowTable::SetCount(int count) {
  if (!templet_) throw std::runtime_error("Try to manage a not init table.");
  count = std::max(count, 0);
  // Rows whose objects are gone leave the list first, so the loop below can use each root.
  std::erase_if(items_, [](const auto& row) { return !row || !row->Root(); });

  for (int i = 0; i < std::ssize(items_); ++i) {
    SceneObject* root = items_[i]->Root();
    if (i < count || Cached) {
      root->SetActive(i < count);
    } else {
      root->Destroy();
    }
  }
  // Cached rows stay listed: going from 5 to 3 keeps 5 items, and `Row(3)` is null because
  // `count_` is 3.
  if (!Cached && count < std::ssize(items_)) items_.resize(count);
  while (std::ssize(items_) < count) AddRow();

  count_ = count;
  if (AutoLayout) RepositionLayout();
}

void RowTable::AddRow() {
  SceneObject* root = templet_->Clone(templet_->Parent());
  root->name = Format("{0}_{1:0000}", templet_->name, items_.size());
  root->SetLocalScale(1);
  root->SetActive(true);
  // The keeper on the clone owns the row, so the row goes with its object; `items_` only refers to
  // it.
  UUITableItem* row = (root->Add<RowKeeper>()->row = make_()).get();
  row->OnCreate(root);
  items_.emplace_back(row);
}

void RowTable::RepositionLayout() {
  if (currentGrid_) currentGrid_->Arrange();
}

UUITableItem* RowTable::Row(int index) const {
  const int known = std::min<int>(count_, items_.size());
  return index >= 0 && index < known ? items_[index].Get() : nullptr;
}

}  // namespace nimbra
