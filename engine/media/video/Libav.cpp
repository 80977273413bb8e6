#include "engine/media/video/Libav.h"

#include <dlfcn.h>

#include <string>

#include "engine/core/Log.h"
#include "engine/io/Format.h"

namespace engine {
namespace {

// An app's package holds libraries by their plain names only; elsewhere a plain name may lead to
// any version. Only the one whose headers we were compiled with will do.
void* Open(const std::string& name, unsigned version, std::string& why) {
  const std::string plain = "lib" + name + ".so";
  if (void* library = dlopen((plain + "." + std::to_string(version)).c_str(), RTLD_LAZY)) {
    return library;
  }
  void* const library = dlopen(plain.c_str(), RTLD_LAZY);
  if (!library) {
    why = dlerror();  // perhaps it is there, and something that it needs is not
    return nullptr;
  }
  const auto tell = reinterpret_cast<unsigned (*)()>(dlsym(library, (name + "_version").c_str()));
  const unsigned found = tell ? AV_VERSION_MAJOR(tell()) : 0;
  if (found == version) return library;
  why = Format("{0} has the version {1}, not {2}", plain, found, version);
  return nullptr;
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
  if (!complete_) LogError("Videos and AAC sounds can't be played without libav: " + why_);
  return complete_;
}

void* Libav::Find(const char* name) {
  static void* const libraries[] = {Open("avformat", LIBAVFORMAT_VERSION_MAJOR, why_),
                                    Open("swresample", LIBSWRESAMPLE_VERSION_MAJOR, why_),
                                    Open("swscale", LIBSWSCALE_VERSION_MAJOR, why_)};  // for good
  for (void* library : libraries) {
    if (void* function = library ? dlsym(library, name) : nullptr) return function;
  }
  complete_ = false;
  return nullptr;
}

}  // namespace engine
