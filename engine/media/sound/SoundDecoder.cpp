#include "engine/media/sound/SoundDecoder.h"

#include <mpg123.h>
#include <sndfile.h>

#include <algorithm>
#include <cstdio>

#include "engine/media/sound/SoundFile.h"

namespace engine {
namespace {

constexpr int kLowestRate = 4'000;
constexpr int kHighestRate = 384'000;
constexpr int kMostChannels = 8;
// Whoever waits for a sound believes its length, and a header can claim years.
constexpr int64_t kLongestSeconds = 3600;

// A place in a sound's bytes, with the operations that both libraries expect of a file.
struct Cursor {
  std::shared_ptr<const SoundFile> bytes;
  int64_t position = 0;

  static Cursor& At(void* address) { return *static_cast<Cursor*>(address); }
  int64_t Size() const { return bytes->Size(); }

  int64_t Read(void* to, int64_t count) {
    const int64_t copied = bytes->ReadAt(position, to, count);
    position += copied;
    return copied;
  }

  int64_t Seek(int64_t offset, int whence) {
    const int64_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? position : Size();
    if (offset < -from) return -1;
    return position = from + std::min(offset, Size() - from);
  }
};

class Mp3Decoder final : public SoundDecoder {
 public:
  explicit Mp3Decoder(std::shared_ptr<const SoundFile> bytes) : file_{std::move(bytes)} {
    mpg123_param(mp3_, MPG123_ADD_FLAGS, MPG123_QUIET | MPG123_GAPLESS | MPG123_FORCE_FLOAT, 0);
    mpg123_replace_reader_handle(
        mp3_,
        [](void* file, void* to, size_t count) -> ssize_t {
          return Cursor::At(file).Read(to, count);
        },
        [](void* file, off_t by, int whence) -> off_t { return Cursor::At(file).Seek(by, whence); },
        nullptr);
    long found = 0;
    int encoding = 0;
    if (mpg123_open_handle(mp3_, &file_) != MPG123_OK) return;
    if (mpg123_getformat(mp3_, &found, &channels, &encoding) != MPG123_OK) return;
    rate = static_cast<int>(found);
    // Files that were joined may change their form on the way; what is read keeps the first.
    mpg123_format_none(mp3_);
    mpg123_format(mp3_, found, channels, encoding);
    // Without the scan, the length of a file with a varying bit rate is a guess.
    if (mpg123_scan(mp3_) == MPG123_OK) frames = mpg123_length(mp3_);
  }
  ~Mp3Decoder() override { mpg123_delete(mp3_); }

  std::vector<float> Read(int count) override {
    std::vector<float> samples(count * channels);
    size_t bytes = 0;
    const auto read = [&] {
      return mpg123_read(mp3_, samples.data(), samples.size() * sizeof(float), &bytes);
    };
    if (read() == MPG123_NEW_FORMAT && bytes == 0) read();
    samples.resize(bytes / sizeof(float));
    return samples;
  }
  void Seek(int64_t frame) override { mpg123_seek(mp3_, frame, SEEK_SET); }

 private:
  Cursor file_;
  mpg123_handle* mp3_ = mpg123_new(nullptr, nullptr);
};

class WavOrOggDecoder final : public SoundDecoder {
 public:
  explicit WavOrOggDecoder(std::shared_ptr<const SoundFile> bytes) : file_{std::move(bytes)} {
    SF_VIRTUAL_IO access{
        .get_filelen = [](void* file) { return Cursor::At(file).Size(); },
        .seek = [](sf_count_t by, int whence, void* f) { return Cursor::At(f).Seek(by, whence); },
        .read = [](void* to, sf_count_t count, void* f) { return Cursor::At(f).Read(to, count); },
        .tell = [](void* file) { return Cursor::At(file).position; }};
    SF_INFO info{};
    sound_ = sf_open_virtual(&access, SFM_READ, &info, &file_);
    if (!sound_) return;
    rate = info.samplerate;
    channels = info.channels;
    frames = info.frames;
  }
  ~WavOrOggDecoder() override {
    if (sound_) sf_close(sound_);
  }

  std::vector<float> Read(int count) override {
    std::vector<float> samples(count * channels);
    samples.resize(std::max<sf_count_t>(sf_readf_float(sound_, samples.data(), count), 0) *
                   channels);
    return samples;
  }
  void Seek(int64_t frame) override { sf_seek(sound_, frame, SEEK_SET); }

 private:
  Cursor file_;
  SNDFILE* sound_ = nullptr;
};

}  // namespace

std::unique_ptr<SoundDecoder> SoundDecoder::Open(std::shared_ptr<const SoundFile> file) {
  std::unique_ptr<SoundDecoder> sound;
  std::string mark(4, '\0');
  file->ReadAt(0, mark.data(), mark.size());
  if (mark == "RIFF" || mark == "OggS") {
    sound = std::make_unique<WavOrOggDecoder>(std::move(file));
  } else {
    sound = std::make_unique<Mp3Decoder>(std::move(file));
  }
  if (sound->rate < kLowestRate || sound->rate > kHighestRate) return nullptr;
  if (sound->channels < 1 || sound->channels > kMostChannels) return nullptr;
  if (sound->frames < 1 || sound->frames > kLongestSeconds * sound->rate) return nullptr;
  return sound;
}

}  // namespace engine
