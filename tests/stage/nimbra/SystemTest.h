#pragma once

#include "nimbra/Engine.h"
#include "tests/stage/engine/StageTest.h"

namespace nimbra {

// A clean stage whose screens may name the system's components. The app itself is not started.
class SystemTest : public StageTest {
 protected:
  SystemTest();
};

}  // namespace nimbra
