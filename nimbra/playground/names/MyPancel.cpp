#include "nimbra/playground/names/MyPancel.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/ui/Button.h"

namespace nimbra {

void MyPancel::Describe(Fields& fields) {
  fields("SureButton", Optional(SureButton))("BackButton", Optional(BackButton));
}

void MyPancel::OnStart() {
  if (SureButton) SureButton->onClick.Add(this, [this] { SureButtonClick(); });
  if (BackButton) BackButton->onClick.Add(this, [this] { BackButtonClick(); });
}

void MyPancel::BackButtonClick() {
  ShowSibling(-1)->Get<MyPancel>()->CameBack();
  object->SetActive(false);
}

void MyPancel::SureButtonClick() {
  ShowSibling(1);
  object->SetActive(false);
}

SceneObject* MyPancel::ShowSibling(int step) {
  Dissolve(object->Parent());
  const Ref<SceneObject> page = object->Parent()->Child(object->SiblingIndex() + step);
  page->SetActive(true);
  return page;
}

}  // namespace nimbra
