#include "nimbra/playground/names/SelectNamePancel.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace nimbra {

void SelectItem::Describe(Fields& fields) {
  fields("ShowImage", ShowImage)("ShowImageButton", ShowImageButton);
  fields("EnglishName", EnglishName)("VoiceButon", VoiceButon);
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
    // All names begin at one edge, however long they are.
    SceneObject* line = name.Parent();
    line->SetLocalPosition(line->LocalPosition() + Vec3(name.Size().x / 2, 0, 0));
    if (!item->ShowImageButton) item->ShowImageButton = item->ShowImage->object->Get<Button>();
    item->ShowImageButton->onClick.Add(this, [this, item] { Select(*item); });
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
  for (const SelectItem* item : AllItem) answers.Tap(item->object);
}

}  // namespace nimbra
