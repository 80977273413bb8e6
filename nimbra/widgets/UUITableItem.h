// One row of a table, and the two halves that a window writes for it: its parts and its behaviour.
#pragma once

#include <string_view>

#include "nimbra/widgets/BindChild.h"

namespace nimbra {

// It lives as long as its object, so a row may own callbacks, and may shrink its own table.
class UUITableItem : public Object {
 public:
  virtual void OnCreate(SceneObject* root) { root_ = root; }

  SceneObject* Root() const { return root_; }
  template <class T>
  Found<T> FindChild(std::string_view name) const {
    return nimbra::FindChild<T>(&*root_, name);
  }

 private:
  Ref<SceneObject> root_;
};

// The named parts of a row.
class TableItemTemplate {
 public:
  virtual ~TableItemTemplate() = default;

  virtual void Init(UUITableItem* item) {
    Item = item;
    InitTemplate();
  }
  virtual void InitTemplate() = 0;

  template <class T>
  Found<T> FindChild(std::string_view name) const {
    return Item->FindChild<T>(name);
  }

 protected:
  template <class T>
  void Bind(Ref<T>& field, std::string_view name) {
    BindChild(Item->Root(), field, name);
  }

 private:
  Ref<UUITableItem> Item;
};

// What a row does and shows.
template <class UITemplate>
class TableItemModel : public Object {
 public:
  virtual void Init(UITemplate* parts, UUITableItem* item) {
    Template = parts;
    Item = item;
    InitModel();
  }
  virtual void InitModel() = 0;

  UITemplate* Template = nullptr;  // the row holds both, so it is there as long as this
  Ref<UUITableItem> Item;
};

template <class UITemplate, class UIModel>
class AutoGenTableItem : public UUITableItem {
 public:
  void OnCreate(SceneObject* root) override {
    UUITableItem::OnCreate(root);
    Template.Init(this);
    Model.Init(&Template, this);
  }

  UITemplate Template;
  UIModel Model;
};

}  // namespace nimbra
