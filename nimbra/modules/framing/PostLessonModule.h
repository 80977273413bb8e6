#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/modules/framing/ClosingModule.h"

namespace engine {
class Text;
}

namespace nimbra {

// The usual closing: the course's picture, the stars, and a button that leads home. A child who
// does not tap it is told to, and in the end is taken home anyway.
class PostLessonModule : public ClosingModule {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> storyBroad;           // a screen may have it
  Ref<SceneObject> Panel_1v1, Panel_kl;  // by business line
  Ref<Text> Des_text_kl, BtnDes_text_kl;
  Ref<Text> StarText;
  Decoration<SceneObject> Jar;  // of the stars, if there are any
  Ref<SceneObject> Guest;       // comes if there are none; a screen may have one

 private:
  void OnInit() override;
  Routine Story() override;
  std::string ClosingSentence() const override;
  void Leave() override;

  void ShowPanel();
  void ShowCoursePicture();
};

}  // namespace nimbra
