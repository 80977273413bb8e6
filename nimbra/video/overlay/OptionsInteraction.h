#pragma once

#include <vector>

#include "nimbra/video/overlay/NewVideoInteractionBase.h"
#include "nimbra/video/overlay/OptionIntercationObject.h"

namespace nimbra {

// The base of the kinds that lay their point's options over the film.
class OptionsInteraction : public NewVideoInteractionBase {
 public:
  void Describe(Fields& fields) override;

 protected:
  using NewVideoInteractionBase::NewVideoInteractionBase;

  virtual void Furnish(OptionIntercationObject& option) = 0;

  Refs<OptionIntercationObject> options_;  // but those that are done with

 private:
  void Init() final;
  static Routine SetImage(Ref<Image> image, std::string url);

  std::string optionScreen;
  Ref<SceneObject> Options;
};

}  // namespace nimbra
