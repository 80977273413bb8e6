#include "engine/media/video/Libav.h"

#include <dlfcn.h>

#include "engine/core/Log.h"

namespace engine {

Libav::Libav() {
  if (complete_) av_log_set_level(AV_LOG_QUIET);  // what goes wrong is told once, by us
}

const Libav& Libav::Get() {
  static const Libav functions;
  return functions;
}

bool Libav::IsUsable() const {
  if (!complete_) LogError("Videos can't be played: libav is not installed");
  return complete_;
}

void* Libav::Find(const char* name) {
  // Only the versions whose headers we were compiled with will do. They are never unloaded.
  static void* const libraries[] = {
      dlopen("libavformat.so." AV_STRINGIFY(LIBAVFORMAT_VERSION_MAJOR), RTLD_LAZY),
      dlopen("libswresample.so." AV_STRINGIFY(LIBSWRESAMPLE_VERSION_MAJOR), RTLD_LAZY),
      dlopen("libswscale.so." AV_STRINGIFY(LIBSWSCALE_VERSION_MAJOR), RTLD_LAZY)};
  for (void* library : libraries) {
    if (void* function = library ? dlsym(library, name) : nullptr) return function;
  }
  complete_ = false;
  return nullptr;
}

}  // namespace engine
