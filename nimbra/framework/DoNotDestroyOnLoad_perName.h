#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Lets the first object of its name survive scene loads; later ones destroy themselves.
class DoNotDestroyOnLoad_perName : public Component {
  void OnCreate() override;
  void OnStart() override;
};

}  // namespace nimbra
