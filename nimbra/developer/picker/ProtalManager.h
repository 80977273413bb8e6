#pragma once

#include "nimbra/framework/XSingleton.h"

namespace nimbra {

// The ways into the picker's panels. It lives in the picker's scene, whose buttons show whenever no
// panel is open.
class ProtalManager : public XSingleton<ProtalManager> {
 public:
  ProtalManager() { NotDestroy = false; }
  void Describe(Fields& fields) override;

  void OpenModePanel();
};

}  // namespace nimbra
