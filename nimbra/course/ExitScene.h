#pragma once

#include <string>

#include "nimbra/course/ExitCodes.h"
#include "nimbra/framework/AppScene.h"

namespace nimbra {

// Clears a course away and gives the screen back to the host.
class ExitScene : public AppScene {
 public:
  ExitScene() : AppScene("Null") {}

  std::string ErrorCode;
  ExitType EType = ExitType::ToNative;

 private:
  void PreLoad() override;
  void Loaded() override;
  void Unload() override { StopAllRoutines(); }
  Routine HandOver();
};

}  // namespace nimbra
