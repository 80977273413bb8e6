#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/draw/Sprite.h"
#include "nimbra/playground/names/PhotoPancel.h"

namespace nimbra {

// The wizard's last page: it greets the child by the chosen name, and hands that to the form.
class WelcomePancel final : public MyPancel {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnEnable() override;
  void SureButtonClick() override;

  Ref<PhotoPancel> Photo;
  Refs<SceneObject> allPancel;  // the wizard's pages
  Ref<Text> TheName;
  Ref<Image> TheIcon;
  std::array<std::shared_ptr<Sprite>, 2> BoyAndGirl;
};

}  // namespace nimbra
