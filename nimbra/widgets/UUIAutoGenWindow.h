#pragma once

#include <string_view>

#include "nimbra/framework/UIPanel.h"
#include "nimbra/widgets/BindChild.h"

namespace nimbra {

// A panel whose fields are named like the objects of its screen. For a container X of rows it has
// the classes XTableTemplate and XTableModel and the field XTableManager: see UUITableManager.h.
//
//   void InitTemplate() override {
//     Bind(Panel, "Panel");
//     Bind(Exit, "Exit");
//     PanelTableManager.InitFromGrid(Panel);
//   }
//   void InitModel() override { OnMouseClick(Exit, {this, [this] { Close(); }}); }
class UUIAutoGenWindow : public UIPanel {
 public:
  template <class T>
  Found<T> Find() const {
    return object->Get<T>();
  }

 protected:
  void OnCreate() override {
    InitTemplate();
    InitModel();
  }
  virtual void InitTemplate() {}  // binds the fields, then the tables
  virtual void InitModel() {}     // wires events and sets the first state

  template <class T>
  void Bind(Ref<T>& field, std::string_view name) {
    BindChild(object, field, name);
  }
};

}  // namespace nimbra
