#pragma once

#include <memory>
#include <string>

#include "engine/media/AudioClip.h"
#include "engine/media/Wav.h"

namespace nimbra {

// Writes a clip as a 16-bit WAV file and keeps what it wrote.
class RecordUtils {
 public:
  // Makes missing folders; does nothing without a clip. Throws when the file can't be written.
  void SaveFile(std::shared_ptr<engine::AudioClip> audioClip, const std::string& fileName);

  std::string bytesData;                                               // the whole file
  std::string bytesData0 = std::string(engine::kWavHeaderSize, '\0');  // its header
  std::string bytesData1;                                              // its samples
  std::shared_ptr<engine::AudioClip> currentClip;
};

}  // namespace nimbra
