#pragma once

#include "nimbra/Engine.h"
#include "tests/stage/engine/StageTest.h"
#include "tests/stage/nimbra/ScriptedHost.h"

namespace nimbra {

// A clean stage whose screens may name the system's components, in a host that only listens. The
// app itself is not started.
class SystemTest : public StageTest {
 protected:
  SystemTest();

  // The host stays, with all that it has heard.
  void Restart(const StageOptions& options);

  std::filesystem::path CacheFolder() const { return home.Path() / "cache"; }

  ScriptedHost host;  // app version "1.0.0", system version "28"

 private:
  void Furnish();
};

}  // namespace nimbra
