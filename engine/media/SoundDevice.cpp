#include "engine/media/SoundDevice.h"

#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <functional>
#include <memory>
#include <string>

#include "engine/core/Log.h"
#include "engine/core/Stage.h"
#include "engine/media/Mixer.h"

namespace engine {
namespace {

std::string ErrorOutputOf(const std::function<void()>& work) {
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::tmpfile(), std::fclose);
  const int usual = file ? dup(STDERR_FILENO) : -1;
  if (usual < 0) return work(), "";
  dup2(fileno(file.get()), STDERR_FILENO);
  work();
  dup2(usual, STDERR_FILENO);
  close(usual);

  std::string text(4000, '\0');
  std::rewind(file.get());
  text.resize(std::fread(text.data(), 1, text.size(), file.get()));
  return text;
}

}  // namespace

bool OpenSoundDevice() {
  // A mere look for a JACK server loads megabytes of libraries. Who wants it can name it.
  setenv("ALSOFT_DRIVERS", "-jack,", /*replace=*/false);
  const std::string complaints = ErrorOutputOf([] { Service<Mixer>(); });
  if (!complaints.empty()) LogInfo(complaints);
  return Service<Mixer>().HasDevice();
}

}  // namespace engine
