#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Switches a book's music off and on: the part `LessonModule.Reading.MusicButton`.
class MusicButton final : public Component {
 public:
  void Describe(Fields& fields) override;

  Callback<bool> onSwitch;  // its module does the switching

  bool IsOn() const { return on_; }

 private:
  void OnCreate() override;
  void Switch();

  Ref<SceneObject> OnMark, OffMark;
  bool on_ = true;
};

}  // namespace nimbra
