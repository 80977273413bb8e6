#include "engine/media/AudioClip.h"

#include "engine/core/Assets.h"
#include "engine/core/Log.h"
#include "engine/media/Wav.h"
#include "engine/media/sound/SoundDecoder.h"
#include "engine/media/sound/SoundFile.h"

namespace engine {

std::shared_ptr<AudioClip> AudioClip::Load(Assets& assets, const std::string& path) {
  for (const char* extension : {".wav", ".ogg", ".mp3", ".m4a"}) {
    // What the system ships is read while it plays: music has megabytes.
    if (const auto file =
            &assets == &BuiltIn() ? BuiltIn().Locate(path + extension) : std::nullopt) {
      return From(std::make_shared<SoundFile>(*file), path);
    }
    if (auto bytes = assets.Read(path + extension)) return FromBytes(std::move(*bytes), path);
  }
  LogWarning("No sound " + path);
  return nullptr;
}

std::shared_ptr<AudioClip> AudioClip::FromFile(const std::filesystem::path& file) {
  return From(std::make_shared<SoundFile>(file), file.string());
}

std::shared_ptr<AudioClip> AudioClip::FromBytes(std::string bytes, std::string name) {
  return From(std::make_shared<SoundFile>(std::move(bytes)), std::move(name));
}

std::shared_ptr<AudioClip> AudioClip::From(std::shared_ptr<const SoundFile> bytes,
                                           std::string name) {
  std::shared_ptr<AudioClip> clip(new AudioClip);
  clip->name_ = std::move(name);
  clip->bytes_ = std::move(bytes);
  const std::unique_ptr<SoundDecoder> decoder = clip->Decoder();
  if (!decoder) {
    LogWarning("Can't read the sound " + clip->name_);
    return nullptr;
  }
  clip->rate_ = decoder->rate;
  clip->channels_ = decoder->channels;
  clip->frames_ = decoder->frames;
  clip->isSpeech_ = decoder->genre == kSpeechGenre;
  return clip;
}

std::vector<float> AudioClip::Samples() const {
  // Piece by piece: a file may claim to be far longer than it is.
  std::vector<float> samples;
  const std::unique_ptr<SoundDecoder> decoder = Decoder();
  for (std::vector<float> piece; !(piece = decoder->Read(rate_)).empty();) {
    samples.insert(samples.end(), piece.begin(), piece.end());
  }
  return samples;
}

std::unique_ptr<SoundDecoder> AudioClip::Decoder() const { return SoundDecoder::Open(bytes_); }

}  // namespace engine
