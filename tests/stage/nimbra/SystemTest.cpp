#include "tests/stage/nimbra/SystemTest.h"

#include "nimbra/Components.h"
#include "nimbra/host/HostLink.h"

namespace nimbra {

SystemTest::SystemTest() {
  std::filesystem::create_directory(CacheFolder());
  host.answers = {
      {"getCachePath", CacheFolder()}, {"getAppVersion", "1.0.0"}, {"getSystemVersion", "28"}};
  Furnish();
}

void SystemTest::Restart(const StageOptions& options) {
  StageTest::Restart(options);
  Furnish();
}

void SystemTest::Furnish() {
  AddComponents();
  Service<HostLink>().Connect(&host);
}

}  // namespace nimbra
