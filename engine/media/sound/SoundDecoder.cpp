#include "engine/media/sound/SoundDecoder.h"

#include <mpg123.h>
#include <sndfile.h>

#include <algorithm>
#include <cstdio>
#include <numbers>

#include "engine/core/Math.h"
#include "engine/media/sound/SoundFile.h"
#include "engine/media/video/Track.h"
#include "engine/media/video/VideoSound.h"

namespace engine {
namespace {

constexpr int kLowestRate = 4'000;
constexpr int kHighestRate = 384'000;
constexpr int kMostChannels = 8;
// A frame of a low bit rate is spread over up to so many before it.
constexpr int kMp3RunUp = 32;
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
    mpg123_param(mp3_, MPG123_PREFRAMES, kMp3RunUp, 0);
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
    if (const char* named = sf_get_string(sound_, SF_STR_GENRE)) genre = named;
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

// Phones record sound in the forms of films, which the film reader takes apart.
class RecordingDecoder final : public SoundDecoder {
 public:
  explicit RecordingDecoder(std::shared_ptr<const SoundFile> file) {
    if (!Av().IsUsable()) return;
    std::unique_ptr<Track> track = Track::OpenSound(std::make_unique<Bytes>(
        [file](int64_t from, std::span<uint8_t> into) {
          return file->ReadAt(from, into.data(), std::ssize(into));
        },
        [file] { return file->Size(); }));
    if (!track) return;
    // The film reader gives each side half the power of a single channel.
    if (track->Info().parameters->ch_layout.nb_channels == 1) gain_ = std::numbers::sqrt2_v<float>;
    rate = VideoSound::kRate;
    channels = VideoSound::kChannels;
    frames = std::llround(std::min<double>(track->Info().duration, 2 * kLongestSeconds) * rate);
    sound_ = std::make_unique<VideoSound>(std::move(track));
  }

  std::vector<float> Read(int count) override {
    const size_t wanted = std::min<int64_t>(count, frames - next_) * channels;
    while (ahead_.size() < wanted) {
      const std::vector<float> piece = sound_->Read();
      if (piece.empty()) break;
      for (float sample : piece) ahead_.push_back(sample * gain_);
    }
    const auto end = ahead_.begin() + std::min(wanted, ahead_.size());
    const std::vector<float> samples(ahead_.begin(), end);
    ahead_.erase(ahead_.begin(), end);
    next_ += std::ssize(samples) / channels;
    return samples;
  }

  void Seek(int64_t frame) override {
    next_ = std::clamp<int64_t>(frame, 0, frames);
    ahead_.clear();
    sound_->Seek(static_cast<double>(next_) / rate);
  }

 private:
  std::unique_ptr<VideoSound> sound_;
  std::vector<float> ahead_;  // decoded, but not yet asked for
  int64_t next_ = 0;
  float gain_ = 1;
};

// The forms of MP4 and 3GP, of Matroska, and bare AAC, whose first 12 bits MP3 has, too.
bool IsRecording(std::string_view start) {
  return start.substr(4) == "ftyp" || start.starts_with("\x1a\x45\xdf\xa3") ||
         (start[0] == '\xff' && (start[1] & 0xf6) == 0xf0);
}

}  // namespace

std::unique_ptr<SoundDecoder> SoundDecoder::Open(std::shared_ptr<const SoundFile> file) {
  std::unique_ptr<SoundDecoder> sound;
  std::string mark(8, '\0');
  file->ReadAt(0, mark.data(), mark.size());
  if (mark.starts_with("RIFF") || mark.starts_with("OggS")) {
    sound = std::make_unique<WavOrOggDecoder>(std::move(file));
  } else if (IsRecording(mark)) {
    sound = std::make_unique<RecordingDecoder>(std::move(file));
  } else {
    sound = std::make_unique<Mp3Decoder>(std::move(file));
  }
  if (sound->rate < kLowestRate || sound->rate > kHighestRate) return nullptr;
  if (sound->channels < 1 || sound->channels > kMostChannels) return nullptr;
  if (sound->frames < 1 || sound->frames > kLongestSeconds * sound->rate) return nullptr;
  return sound;
}

}  // namespace engine
