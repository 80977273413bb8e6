/*
 * Asks in two steps how recording should start: a choice, then a page of tips whose button closes
 * the panel. The choice waits in `isAuto_` until `Confirm` hands it to `OnSelected`.
 */
#include "nimbra/lesson/dialogs/UIMRecordPanel.h"

#include "engine/ui/Button.h"
#include "nimbra/widgets/UIMouseClick.h"

namespace nimbra {

void UIMRecordPanel::InitTemplate() {
  Bind(Root_Selected, "Root_Selected");
  Bind(bt_Auto, "bt_Auto");
  Bind(bt_mu, "bt_mu");
  Bind(bt_ok, "bt_ok");
  Bind(Root_tips, "Root_tips");
  Bind(bt_iknow, "bt_iknow");
}

void UIMRecordPanel::InitModel() {
  OnMouseClick(bt_Auto, {this, [this] { Init(true); }});
  OnMouseClick(bt_mu, {this, [this] { Init(false); }});
  OnMouseClick(bt_ok, {this, [this] { Confirm(); }});
  OnMouseClick(bt_iknow, {this, [this] { Close(); }});
}

void UIMRecordPanel::OnOpen() {
  // Automatic is chosen at each opening, whatever was picked before.
  Init(true);
  Root_tips->SetActive(false);
}

void UIMRecordPanel::Init(bool isAuto) {
  isAuto_ = isAuto;
  // Both marks follow one flag, so they never show together.
  bt_Auto->object->Find("Chosen")->SetActive(isAuto);
  bt_mu->object->Find("Chosen")->SetActive(!isAuto);
}

void UIMRecordPanel::Confirm() {
  OnSelected(isAuto_);
  Root_Selected->SetActive(false);
  Root_tips->SetActive(true);
}

}  // namespace nimbra
