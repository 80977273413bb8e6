#include "engine/media/SoundDevice.h"

#include <cstdlib>
#include <string>

#include "engine/core/ErrorOutput.h"
#include "engine/core/Log.h"
#include "engine/core/Stage.h"
#include "engine/media/Mixer.h"

namespace engine {

bool OpenSoundDevice() {
  // A mere look for a JACK server loads megabytes of libraries. Who wants it can name it.
  setenv("ALSOFT_DRIVERS", "-jack,", /*replace=*/false);
  const std::string complaints = ErrorOutputOf([] { Service<Mixer>(); });
  if (!complaints.empty()) LogInfo(complaints);
  return Service<Mixer>().HasDevice();
}

}  // namespace engine
