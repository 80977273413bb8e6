#pragma once

#include <string>

#include "nimbra/Engine.h"

namespace desktop {

class Microphone;

// Lets whoever sits at the window speak by key, and shows the keys while the microphone is open.
// The mouse needs nothing of this: the window gives it to the stage.
class Person : public engine::Object {
 public:
  explicit Person(Microphone& microphone);

 private:
  void Press(const std::string& key);
  void ShowHint();

  engine::Ref<Microphone> microphone_;
  engine::Ref<engine::SceneObject> hint_;
};

}  // namespace desktop
