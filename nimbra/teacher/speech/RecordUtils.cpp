/*
 * Encodes a clip as WAV, writes it to disk and replaces the kept bytes only after the write
 * succeeds. When it throws, they still belong to the previous save, though `currentClip` is
 * already the new clip.
 */
#include "nimbra/teacher/speech/RecordUtils.h"

#include <stdexcept>

#include "engine/io/Files.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {

void RecordUtils::SaveFile(std::shared_ptr<AudioClip> audioClip, const std::string& fileName) {
  if (!audioClip) return;
  currentClip = std::move(audioClip);
  Print("SaveRecord:{0}", fileName);
  std::string file =
      EncodeWav(currentClip->Samples(), currentClip->Rate(), currentClip->Channels());
  if (!WriteFile(fileName, file)) throw std::runtime_error("Can't write " + fileName);
  bytesData0 = file.substr(0, kWavHeaderSize);
  bytesData1 = file.substr(kWavHeaderSize);
  // Moved last, because both parts above are cut from `file`.
  bytesData = std::move(file);
}

}  // namespace nimbra
