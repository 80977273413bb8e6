#pragma once

namespace engine {

// Opens the stage's sound device, and keeps what libraries print about each way to one that they
// try in vain for the log. This changes the environment and the error stream for a moment, so it is
// for a program's own start, before it has other threads. Anywhere else the `Mixer` opens the
// device by itself. False if there is none.
bool OpenSoundDevice();

}  // namespace engine
