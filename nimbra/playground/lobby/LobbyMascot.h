#pragma once

#include <string>

#include "nimbra/Engine.h"

namespace nimbra {

class LittleMonster;

// Zibbo on the map. Without a skin he is not there, and all of this does nothing.
class LobbyMascot : public Object {
 public:
  Routine ShowZibbo();
  Routine PlayGameHideZibbo();  // he leaves, and is destroyed
  // That animation, and then his idle. Gives the length of the sound, which is below "Playground/".
  float PlayZibboState(const std::string& name, const std::string& sound = {});
  void TouchZibbo();

 private:
  void DestroyZibbo();

  Ref<SceneObject> zibboobj;
  Ref<LittleMonster> current;
  bool leaving_ = false;
  int touchCount = 0;
  double cdTime = 0;
};

}  // namespace nimbra
