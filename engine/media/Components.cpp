#include "engine/media/AudioSource.h"
#include "engine/media/VideoPlayer.h"
#include "engine/screen/ComponentTypes.h"

namespace engine {

void AddMediaComponents(ComponentTypes& types) {
  types.Add<AudioSource, VideoPlayer>();
  types.AllowInBundles<AudioSource>();
}

}  // namespace engine
