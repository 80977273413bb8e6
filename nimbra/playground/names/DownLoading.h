#pragma once

#include <string>
#include <vector>

#include "nimbra/Engine.h"

namespace engine {
class Image;
}

namespace nimbra {

// Loads the next engine scene behind a bar, along which a marker runs.
class DownLoading final : public Component {
 public:
  void Describe(Fields& fields) override;

  void StartLoad();

 private:
  Routine Load();

  std::string ScenceName;
  Ref<Image> Progress;
  Ref<SceneObject> AnimRec;  // the marker: it runs along its parent's y axis
  Refs<SceneObject> Anim;    // its frames
};

}  // namespace nimbra
