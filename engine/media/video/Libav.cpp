#include "engine/media/video/Libav.h"

#include <dlfcn.h>

#include <string>

#include "engine/core/Log.h"

namespace engine {
namespace {

// An app's package holds libraries by their plain names only; elsewhere a plain name may lead to
// any version. Only the one whose headers we were compiled with will do.
void* Open(const std::string& name, unsigned version) {
  const std::string plain = "lib" + name + ".so";
  if (void* library = dlopen((plain + "." + std::to_string(version)).c_str(), RTLD_LAZY)) {
    return library;
  }
  void* const library = dlopen(plain.c_str(), RTLD_LAZY);
  const auto tell = reinterpret_cast<unsigned (*)()>(
      library ? dlsym(library, (name + "_version").c_str()) : nullptr);
  return tell && AV_VERSION_MAJOR(tell()) == version ? library : nullptr;
}

}  // namespace

Libav::Libav() {
  if (complete_) av_log_set_level(AV_LOG_QUIET);  // what goes wrong is told once, by us
}

const Libav& Libav::Get() {
  static const Libav functions;
  return functions;
}

bool Libav::IsUsable() const {
  if (!complete_) LogError("Videos and AAC sounds can't be played: libav is not installed");
  return complete_;
}

void* Libav::Find(const char* name) {
  static void* const libraries[] = {Open("avformat", LIBAVFORMAT_VERSION_MAJOR),
                                    Open("swresample", LIBSWRESAMPLE_VERSION_MAJOR),
                                    Open("swscale", LIBSWSCALE_VERSION_MAJOR)};  // for good
  for (void* library : libraries) {
    if (void* function = library ? dlsym(library, name) : nullptr) return function;
  }
  complete_ = false;
  return nullptr;
}

}  // namespace engine
