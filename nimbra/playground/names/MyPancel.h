#pragma once

#include "nimbra/course/Answers.h"
#include "nimbra/playground/names/LoadingPancelData.h"

namespace engine {
class Button;
class Image;
}  // namespace engine

namespace nimbra {

// A page of the questionnaire. Its siblings are the pages before and after it.
class MyPancel : public Component {
 public:
  void Describe(Fields& fields) override;

 protected:
  static NameAnswers& Given() { return *LoadingPancelData::Instance(); }

  void OnStart() override;
  virtual void BackButtonClick();
  virtual void SureButtonClick();
  virtual void CameBack() {}  // from the page after it
  SceneObject* ShowSibling(int step);

 private:
  Ref<Button> SureButton, BackButton;  // either may be missing
};

}  // namespace nimbra
