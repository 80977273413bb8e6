/*
 * Enters the sound folder's two component types into the given `ComponentTypes`.
 */
#include "nimbra/Components.h"

#include "nimbra/sound/AudioFocusManager.h"
#include "nimbra/sound/SoundVolume.h"

namespace nimbra {

void AddSoundComponents(ComponentTypes& types) { types.Add<AudioFocusManager, SoundVolume>(); }

}  // namespace nimbra
