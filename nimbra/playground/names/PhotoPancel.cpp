#include "nimbra/playground/names/PhotoPancel.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/io/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/playground/names/DownLoading.h"

namespace nimbra {

void PhotoPancel::Describe(Fields& fields) {
  MyPancel::Describe(fields);
  fields("EnglishName", EnglishName)("ChildAge", ChildAge)("NoEnglishName", NoEnglishName);
  fields("ChildSex", ChildSex)("ChildStudyAge", ChildStudyAge);
  fields("SexDrop", SexDrop)("StudyDrop", StudyDrop)("load", load);
  fields("Photo", Photo)("BoyAndGirl", BoyAndGirl);
}

void PhotoPancel::OnStart() {
  MyPancel::OnStart();
  NoEnglishName->onClick.Add(this, [this] { ShowSibling(1); });
  SexDrop->onValueChanged.Add(this, [this](int) { ChooseSex(SexDrop->ChosenText()); });
  StudyDrop->SetOptions({"", "3", "4", "5", "6", "7", "8"});
  StudyDrop->onValueChanged.Add(this, [this](int) { ChooseStudyAge(StudyDrop->ChosenText()); });
  ChildAge->onEndEdit.Add(this, [](const std::string& text) {
    if (!text.empty()) Given().ChildAge = text;
  });
  EnglishName->onEndEdit.Add(this, [](const std::string& text) {
    if (!text.empty()) Given().ChildEnglishName = text;
  });
}

void PhotoPancel::ChooseSex(const std::string& text) {
  Given().CHildSex = text;
  ChildSex->SetText(text.empty() ? "<color=#9e9e9e>孩子性别</color>"
                                 : Format("<color=#595959>{0}</color>", text));
  ShowPhoto();
}

void PhotoPancel::ChooseStudyAge(const std::string& text) {
  Given().ChildStudyEnglishAge = text;
  ChildStudyAge->SetText(text.empty() ? "英语学习经历" : text);
  ChildStudyAge->color =
      text.empty() ? Color::FromBytes(0x9E, 0x9E, 0x9E) : Color::FromBytes(0x59, 0x59, 0x59);
}

void PhotoPancel::SetMessage() {
  EnglishName->SetText(Given().ChildEnglishName);
  // The list goes along, or it would not hear of a choice back to what it still had.
  const std::string sex = Given().CHildSex;
  const auto option = std::ranges::find(SexDrop->Options(), sex);
  if (option != SexDrop->Options().end()) SexDrop->SetValue(option - SexDrop->Options().begin());
  if (!sex.empty()) ChildSex->SetText(sex);
  ShowPhoto();
}

void PhotoPancel::ShowPhoto() {
  Photo->object->SetActive(!Given().CHildSex.empty());
  Photo->sprite = BoyAndGirl[Given().CHildSex == "Boy" ? 0 : 1];
}

void PhotoPancel::SureButtonClick() {
  const NameAnswers& given = Given();
  if (given.ChildEnglishName.empty() || given.CHildSex.empty() || given.ChildAge.empty() ||
      given.ChildStudyEnglishAge.empty())
    return;
  Print("确定按钮！");
  load->StartLoad();
}

void PhotoPancel::ListAnswers(Answers& answers) const {
  for (const Dropdown* list : Refs<Dropdown>{SexDrop, StudyDrop}) {
    if (!list->OpenList()) continue;
    for (const std::string& option : list->Options())
      if (!option.empty()) answers.Tap(list->OpenList()->Find(option));
  }
  if (Given().ChildEnglishName.empty()) return answers.Tap(NoEnglishName->object);
  if (Given().ChildAge.empty()) answers.Tap(ChildAge->object);
  if (Given().CHildSex.empty()) answers.Tap(SexDrop->object);
  if (Given().ChildStudyEnglishAge.empty()) answers.Tap(StudyDrop->object);
}

}  // namespace nimbra
