#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Trees that are larger on a phone.
class Groves : public Component {
 public:
  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override;

 private:
  Refs<SceneObject> Trees;
};

}  // namespace nimbra
