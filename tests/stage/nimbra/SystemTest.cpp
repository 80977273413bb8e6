#include "tests/stage/nimbra/SystemTest.h"

#include "nimbra/Components.h"

namespace nimbra {

SystemTest::SystemTest() { AddComponents(); }

}  // namespace nimbra
