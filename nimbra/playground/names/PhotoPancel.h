#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/draw/Sprite.h"
#include "nimbra/playground/names/MyPancel.h"

namespace engine {
class Dropdown;
class InputField;
class Text;
}  // namespace engine

namespace nimbra {

class DownLoading;

// The form. It stays below the wizard, which it opens for a child without an English name.
class PhotoPancel final : public MyPancel, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

  void SetMessage();  // shows the wizard's answers

 private:
  void OnStart() override;
  void SureButtonClick() override;
  void CameBack() override { SetMessage(); }  // the wizard has taken its answers all the same
  void ChooseSex(const std::string& text);
  void ChooseStudyAge(const std::string& text);
  void ShowPhoto();

  Ref<InputField> EnglishName, ChildAge;
  Ref<Button> NoEnglishName;
  Ref<Text> ChildSex, ChildStudyAge;
  Ref<Dropdown> SexDrop, StudyDrop;
  Ref<DownLoading> load;
  Ref<Image> Photo;  // hidden until it is known whose
  std::array<std::shared_ptr<Sprite>, 2> BoyAndGirl;
};

}  // namespace nimbra
