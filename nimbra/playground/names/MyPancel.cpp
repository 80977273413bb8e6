#include "nimbra/playground/names/MyPancel.h"

#include "engine/core/Fields.h"
#include "engine/ui/Button.h"

namespace nimbra {

void MyPancel::Describe(Fields& fields) {
  fields("SureButton", SureButton)("BackButton", BackButton);
}

void MyPancel::OnStart() {
  if (SureButton) SureButton->onClick.Add(this, [this] { SureButtonClick(); });
  if (BackButton) BackButton->onClick.Add(this, [this] { BackButtonClick(); });
}

void MyPancel::BackButtonClick() {
  ShowSibling(-1);
  object->SetActive(false);
}

void MyPancel::SureButtonClick() {
  ShowSibling(1);
  object->SetActive(false);
}

void MyPancel::ShowSibling(int step) {
  Ref(object->Parent()->Child(object->SiblingIndex() + step))->SetActive(true);
}

}  // namespace nimbra
