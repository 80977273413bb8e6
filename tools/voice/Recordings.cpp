/*
 * Looks up the recording of a line in a table read from lines.tsv, and decodes it to one channel
 * at `kSampleRate`. The constructor fills the table, and Play, ContentOf and ListOf all search it
 * through Find. Only the table stays in memory; sound files are opened anew on each call.
 */
#include "tools/voice/Recordings.h"

#include <sndfile.h>

#include <cmath>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <memory>
#include <sstream>
#include <stdexcept>

#include "tools/voice/Resample.h"

namespace tools {
namespace {

constexpr sf_count_t kMostSeconds = 600;
constexpr float kSameLength = 0.035f;  // in seconds; that of slowed words is 0.03 off

// Must match the key that the constructor joins from a row's first three cells, such as "man",
// "slow" and the text; the middle one is empty at normal speed.
std::string KeyOf(const SpokenLine& line) {
  return line.speaker.name + (line.speaker.slow ? "\tslow\t" : "\t\t") + Typed(line.text);
}

struct SoundFile {
  explicit SoundFile(const std::filesystem::path& file)
      : handle(sf_open(file.c_str(), SFM_READ, &info), sf_close) {}

  // A damaged file may promise endless sound.
  bool IsReadable() const {
    // ReadRecording sizes its buffers by this count, so it has to ask here first. At 48000 Hz the
    // limit is 28.8 million frames.
    return handle && info.frames > 0 && info.frames < kMostSeconds * info.samplerate;
  }

  // Has to stay before `handle`: members are initialized in this order, and sf_open fills `info`
  // while `handle` is made. The other way round, `{}` would wipe it.
  SF_INFO info{};
  std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> handle;
};

std::vector<Phoneme> PhonemesOf(const std::string& row, float length) {
  std::vector<Phoneme> phonemes;
  std::istringstream names(row);
  float start = 0, end = 0;
  // Each phoneme starts where the one before ends: "hh:0.041 ay:0.324" gives 0 to 0.041 and 0.041
  // to 0.324. Afterwards `start` holds the last end, which is held against the sound's length:
  // 0.35 seconds pass, 0.4 don't.
  for (std::string name; std::getline(names >> std::ws, name, ':') && names >> end; start = end) {
    phonemes.push_back({name, start, end});
  }
  // Who replaces a recording may leave its row as it was.
  if (std::abs(start - length) > kSameLength) return {};
  return phonemes;
}

}  // namespace

Recordings::Recordings() {
  const char* other = std::getenv("NIMBRA_VOICES");
  folder_ = other ? other : NIMBRA_VOICES;
  std::ifstream list(folder_ / "lines.tsv");
  for (std::string text; std::getline(list, text);) {
    std::istringstream cells(text);
    std::string speaker, manner, line;
    Row row;
    std::getline(std::getline(std::getline(cells, speaker, '\t'), manner, '\t'), line, '\t');
    std::getline(std::getline(cells, row.file, '\t'), row.phonemes);
    // A row without a file counts as not recorded. Of two rows with the same key, the first one
    // stays.
    if (!row.file.empty()) rows_.emplace(speaker + '\t' + manner + '\t' + Typed(line), row);
  }
}

const Recordings::Row* Recordings::Find(const SpokenLine& line) const {
  const auto found = rows_.find(KeyOf(line));
  return found == rows_.end() || line.speaker.pace != 1 ? nullptr : &found->second;
}

std::string Typed(std::string text) {
  constexpr std::pair<std::string_view, std::string_view> kMarks[] = {
      {"‘", "'"}, {"’", "'"}, {"“", "\""}, {"”", "\""}, {"…", "..."}};
  for (const auto& [mark, key] : kMarks) {
    // Steps over the replacement, which may differ from the mark in its number of bytes.
    for (size_t at = 0; (at = text.find(mark, at)) != text.npos; at += key.size())
      text.replace(at, mark.size(), key);
  }
  return text;
}

std::optional<Speech> ReadRecording(const std::filesystem::path& file) {
  const SoundFile sound(file);
  if (!sound.IsReadable()) return {};
  const int channels = sound.info.channels;
  std::vector<float> all(sound.info.frames * channels), one(sound.info.frames);
  if (sf_readf_float(sound.handle.get(), all.data(), sound.info.frames) != sound.info.frames)
    return {};
  // Samples of all channels alternate, so i / channels is the frame; 0.2 and 0.6 in stereo become
  // 0.4.
  for (size_t i = 0; i < all.size(); ++i) one[i / channels] += all[i] / channels;
  return Speech{Resample(one, 1.0 * sound.info.samplerate / kSampleRate)};
}

std::optional<Speech> Recordings::Play(const SpokenLine& line) const {
  const Row* row = Find(line);
  if (!row) return {};
  std::optional<Speech> speech = ReadRecording(folder_ / row->file);
  if (!speech) return {};
  if (!speech->IsHeard())
    throw std::runtime_error((folder_ / row->file).string() + " is silent: record it anew");
  speech->phonemes = PhonemesOf(row->phonemes, speech->Length());
  return speech;
}

std::string Recordings::ContentOf(const SpokenLine& line) const {
  const Row* row = Find(line);
  if (!row) return {};
  std::ifstream file(folder_ / row->file, std::ios::binary);
  return row->phonemes + std::string(std::istreambuf_iterator<char>(file), {});
}

std::string Recordings::ListOf(const std::vector<SpokenLine>& lines) const {
  std::string list;
  for (const SpokenLine& line : lines) {
    if (line.speaker.pace != 1) continue;
    const Row* row = Find(line);
    const bool isRecorded = row && SoundFile(folder_ / row->file).IsReadable();
    list += KeyOf(line) + '\t' + (isRecorded ? row->file : "") + '\n';
  }
  return list;
}

}  // namespace tools
