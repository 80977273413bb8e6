#pragma once

#include <memory>
#include <vector>

#include "nimbra/widgets/UUITableItem.h"

namespace engine {
class LayoutGroup;
}

namespace nimbra {

class UICenterLayout;

// What a table does whatever its rows are.
class RowTable {
 public:
  bool Cached = false;     // surplus rows are hidden and kept instead of destroyed
  bool AutoLayout = true;  // a new count places the rows at once

  // The container's first child is the row template; it stays hidden. These throw without one.
  void Init(SceneObject* root);
  void InitFromGrid(LayoutGroup* grid);
  void InitFromLayout(UICenterLayout* layout);  // which places new rows at its next `ReCalLayout`

  int Count() const { return count_; }
  void SetCount(int count);  // throws before an `Init`; below 0 counts as 0
  void RepositionLayout();

 protected:
  using Maker = std::unique_ptr<UUITableItem> (*)();

  explicit RowTable(Maker make) : make_(make) {}
  UUITableItem* Row(int index) const;

 private:
  void AddRow();

  Maker make_;
  int count_ = 0;
  Refs<UUITableItem> items_;
  Ref<SceneObject> templet_;
  Ref<LayoutGroup> currentGrid_;
};

// Rows that are copies of one template: set the count, then fill each row.
//
//   CardTableManager.SetCount(words.size());
//   for (int i = 0; auto& row : CardTableManager) row.Model.SetCard(words[i++]);
template <class T>
class UUITableManager : public RowTable {
 public:
  // By index, so the count may change during a walk.
  struct Iterator {
    T& operator*() const { return *Ref<T>((*table)[index]); }
    void operator++() { ++index; }
    bool operator==(std::default_sentinel_t) const { return index >= table->Count(); }

    const UUITableManager* table;
    int index;
  };

  UUITableManager()
      : RowTable([]() -> std::unique_ptr<UUITableItem> { return std::make_unique<T>(); }) {}

  T* operator[](int index) const { return static_cast<T*>(Row(index)); }  // null beyond the count
  Iterator begin() const { return {this, 0}; }
  std::default_sentinel_t end() const { return {}; }
};

}  // namespace nimbra
