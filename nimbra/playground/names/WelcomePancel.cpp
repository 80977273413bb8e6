#include "nimbra/playground/names/WelcomePancel.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/ui/Text.h"

namespace nimbra {

void WelcomePancel::Describe(Fields& fields) {
  MyPancel::Describe(fields);
  fields("Photo", Photo)("allPancel", allPancel);
  fields("TheName", TheName)("TheIcon", TheIcon)("BoyAndGirl", BoyAndGirl);
}

// Each time: the parent may have gone back for another name.
void WelcomePancel::OnEnable() {
  TheName->SetText(Given().ChildEnglishName);
  TheIcon->sprite = BoyAndGirl[Given().CHildSex == "Boy" ? 0 : 1];
}

void WelcomePancel::SureButtonClick() {
  Dissolve(object->Parent());
  for (SceneObject* page : allPancel) page->SetActive(false);
  Photo->SetMessage();
}

}  // namespace nimbra
