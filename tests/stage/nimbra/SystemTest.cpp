#include "tests/stage/nimbra/SystemTest.h"

#include "nimbra/Components.h"
#include "nimbra/host/HostLink.h"

// For the sanitizer: libsndfile loses a few kilobytes with each OGG file whose header is broken.
// Named by library, since a function's name is only known where a symbolizer is installed.
extern "C" [[gnu::visibility("default")]] const char* __lsan_default_suppressions() {
  return "leak:libvorbis.so";
}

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
