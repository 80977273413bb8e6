#include "tests/stage/nimbra/SystemTest.h"
