#pragma once

#include "nimbra/course/NeedDownloadScene.h"

namespace nimbra {

// Opens the mascot's house in its living room, with his configured skins as costumes.
class MascotHomeScene final : public NeedDownloadScene<MascotHomeScene> {
 public:
  MascotHomeScene() : NeedDownloadScene("ZibboHome") {}

 private:
  Routine Download() override;
};

}  // namespace nimbra
