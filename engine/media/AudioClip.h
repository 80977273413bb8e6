#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class Assets;
class SoundDecoder;
class SoundFile;

// A sound: an MP3, WAV, OGG or AAC file, told apart by its content. Its length is known at once;
// its samples are decoded only when somebody asks for them.
class AudioClip {
 public:
  // Each gives null and one line in the log when the sound is missing or broken.
  static std::shared_ptr<AudioClip> Load(Assets& assets, const std::string& path);
  static std::shared_ptr<AudioClip> FromFile(const std::filesystem::path& file);
  static std::shared_ptr<AudioClip> FromBytes(std::string bytes, std::string name);

  const std::string& Name() const { return name_; }
  float Length() const { return static_cast<float>(ExactLength()); }  // in seconds
  double ExactLength() const { return static_cast<double>(frames_) / rate_; }
  int Rate() const { return rate_; }  // frames a second
  int Channels() const { return channels_; }
  int64_t Frames() const { return frames_; }   // a frame has one sample for each channel
  bool IsSpeech() const { return isSpeech_; }  // somebody speaks in it, as its genre says

  // All of them, in -1..1, interleaved by channel.
  std::vector<float> Samples() const;
  // For reading piece by piece; it may outlive the clip.
  std::unique_ptr<SoundDecoder> Decoder() const;

 private:
  AudioClip() = default;
  static std::shared_ptr<AudioClip> From(std::shared_ptr<const SoundFile> bytes, std::string name);

  std::string name_;
  std::shared_ptr<const SoundFile> bytes_;
  int rate_ = 1;
  int channels_ = 1;
  int64_t frames_ = 0;
  bool isSpeech_ = false;
};

}  // namespace engine
