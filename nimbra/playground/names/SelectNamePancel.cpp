#include "nimbra/playground/names/SelectNamePancel.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace nimbra {
namespace {

bool Suits(const std::string& wanted, const std::string& answer) {
  return wanted.empty() || wanted == answer;
}

}  // namespace

void SelectItem::Describe(Fields& fields) {
  fields("ShowImage", ShowImage)("ShowImageButton", ShowImageButton);
  fields("EnglishName", EnglishName)("VoiceButon", VoiceButon);
  fields("Sex", Sex)("Length", Length);
}

void SelectNamePancel::Describe(Fields& fields) {
  MyPancel::Describe(fields);
  fields("AllItem", AllItem)("SelectOk", SelectOk)("SelectNo", SelectNo);
  fields("Show", Show)("Hide", Hide);
}

void SelectNamePancel::OnStart() {
  MyPancel::OnStart();
  for (const Ref<SelectItem>& item : AllItem) {
    SceneObject& name = *item->EnglishName->object;
    name.SetWidth(item->EnglishName->PreferredWidth());
    item->VoiceButon->SetLocalPosition(
        {name.Size().x / 2 + item->VoiceButon->Size().x, name.LocalPosition().y, 0});
    if (!item->ShowImageButton) item->ShowImageButton = item->ShowImage->object->Get<Button>();
    item->ShowImageButton->onClick.Add(this, [this, item] { Select(*item); });
  }
}

// Each time: the parent may have gone back for another answer, and then the old name goes, too.
void SelectNamePancel::OnEnable() {
  for (const SelectItem* item : AllItem) {
    const bool fits =
        Suits(item->Sex, Given().CHildSex) && Suits(item->Length, Given().HopeNameType);
    item->object->SetActive(fits);
    if (fits || OldImage != item->ShowImage) continue;
    OldImage->sprite = SelectNo;
    OldImage = nullptr;
    item->object->Get<Image>()->color = Hide;
    // Since then another may have been typed.
    if (Given().ChildEnglishName == item->EnglishName->GetText()) Given().ChildEnglishName.clear();
  }
}

void SelectNamePancel::Select(const SelectItem& item) {
  if (OldImage == item.ShowImage) return;
  if (OldImage) OldImage->sprite = SelectNo;
  for (const SelectItem* each : AllItem)
    each->object->Get<Image>()->color = each == &item ? Show : Hide;
  OldImage = item.ShowImage;
  OldImage->sprite = SelectOk;
  Given().ChildEnglishName = item.EnglishName->GetText();
}

void SelectNamePancel::SureButtonClick() {
  if (!Given().ChildEnglishName.empty()) MyPancel::SureButtonClick();
}

void SelectNamePancel::ListAnswers(Answers& answers) const {
  if (!Given().ChildEnglishName.empty()) return;
  for (const SelectItem* item : AllItem)
    if (item->object->IsActive()) answers.Tap(item->object);
}

}  // namespace nimbra
