#pragma once

#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace engine {
class Button;
}

namespace nimbra {

// Asks once whether recordings start by themselves or by a button, then says where to change it.
class UIMRecordPanel : public UUIAutoGenWindow {
 public:
  Callback<bool> OnSelected;  // true: by themselves
  Callback<> CloseCallBack;

  void Init(bool isAuto);

 private:
  void InitTemplate() override;
  void InitModel() override;
  void OnOpen() override;
  void OnClose() override { CloseCallBack(); }
  void Confirm();

  Ref<SceneObject> Root_Selected, Root_tips;
  Ref<Button> bt_Auto, bt_mu, bt_ok, bt_iknow;
  bool isAuto_ = true;
};

}  // namespace nimbra
