/*
 * Click and timer both go through Block, which sets the flag, the count, the button and SubObj
 * together, so that they cannot disagree.
 */
#include "nimbra/widgets/ButtonProtector.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/Progress.h"

namespace nimbra {
namespace {

constexpr double kBlockedSeconds = 2;

}  // namespace

void ButtonProtector::Describe(Fields& fields) { fields("SubObj", Optional(SubObj)); }

void ButtonProtector::OnCreate() {
  SelfBtn = object->Get<Button>();
  // On an object without a Button no click is heard, and OnUpdate returns at once.
  if (SelfBtn) SelfBtn->onClick.Add(this, [this] { OnClick(); });
}

void ButtonProtector::OnClick() {
  PrintProgress(Severity::Error, "===OnClick");
  if (SubObj) PrintProgress(Severity::Error, "===OnClick hide SubObj");
  Block(true);
}

void ButtonProtector::OnUpdate() {
  if (!isClick) return;
  tempTime += Now().delta;
  // Opens in the first frame in which the summed time exceeds two seconds.
  if (tempTime > kBlockedSeconds) Block(false);
}

void ButtonProtector::Block(bool blocked) {
  isClick = blocked;
  tempTime = 0;
  if (SelfBtn) SelfBtn->interactable = !blocked;
  if (SubObj) SubObj->SetActive(!blocked);
}

}  // namespace nimbra
