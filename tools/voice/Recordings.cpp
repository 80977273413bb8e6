#include "tools/voice/Recordings.h"

#include <sndfile.h>

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <memory>
#include <sstream>

#include "tools/voice/Resample.h"

namespace tools {
namespace {

namespace fs = std::filesystem;

constexpr sf_count_t kMostSeconds = 600;
constexpr float kSameLength = 0.01f;  // in seconds

// What a row of the list says after the line itself.
struct Recording {
  std::string file;      // in the folder; empty if the line has no row
  std::string phonemes;  // each with its end: "hh:0.041 ay:0.324"
};

fs::path Folder() {
  const char* other = std::getenv("NIMBRA_VOICES");
  return other ? other : NIMBRA_VOICES;
}

std::string ContentOf(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

std::string StartOfRow(const SpokenLine& line) {
  return line.speaker.name + (line.speaker.slow ? "\tslow\t" : "\t\t") + line.text + '\t';
}

Recording Find(const SpokenLine& line) {
  if (line.speaker.pace != 1) return {};
  const std::string list = '\n' + ContentOf(Folder() / "lines.tsv") + '\n';
  const std::string start = '\n' + StartOfRow(line);
  const size_t found = list.find(start);
  if (found == list.npos) return {};
  const size_t rest = found + start.size();
  const std::string row = list.substr(rest, list.find('\n', rest) - rest);
  const size_t file = row.find('\t');
  return {row.substr(0, file), file == row.npos ? "" : row.substr(file + 1)};
}

struct SoundFile {
  explicit SoundFile(const std::string& name)
      : handle(name.empty() ? nullptr : sf_open((Folder() / name).c_str(), SFM_READ, &info),
               sf_close) {}

  // A damaged file may promise endless sound.
  bool IsReadable() const {
    return handle && info.frames > 0 && info.frames < kMostSeconds * info.samplerate;
  }

  SF_INFO info{};
  std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> handle;
};

std::vector<Phoneme> PhonemesOf(const std::string& row, float length) {
  std::vector<Phoneme> phonemes;
  std::istringstream names(row);
  float start = 0, end = 0;
  for (std::string name; std::getline(names >> std::ws, name, ':') && names >> end; start = end) {
    phonemes.push_back({name, start, end});
  }
  // Who replaces a recording may leave its row as it was.
  if (std::abs(start - length) > kSameLength) return {};
  return phonemes;
}

}  // namespace

std::optional<Speech> Recorded(const SpokenLine& line) {
  const Recording recording = Find(line);
  const SoundFile sound(recording.file);
  if (!sound.IsReadable()) return {};
  const int channels = sound.info.channels;
  std::vector<float> all(sound.info.frames * channels), one(sound.info.frames);
  if (sf_readf_float(sound.handle.get(), all.data(), sound.info.frames) != sound.info.frames)
    return {};
  for (size_t i = 0; i < all.size(); ++i) one[i / channels] += all[i] / channels;

  Speech speech{Resample(one, 1.0 * sound.info.samplerate / kSampleRate)};
  speech.phonemes = PhonemesOf(recording.phonemes, speech.Length());
  return speech;
}

std::string RecordedContent(const SpokenLine& line) {
  const Recording recording = Find(line);
  return recording.file.empty() ? "" : recording.phonemes + ContentOf(Folder() / recording.file);
}

std::string ListOf(const std::vector<SpokenLine>& lines) {
  std::string list;
  for (const SpokenLine& line : lines) {
    if (line.speaker.pace != 1) continue;
    const std::string file = Find(line).file;
    list += StartOfRow(line) + (SoundFile(file).IsReadable() ? file : "") + '\n';
  }
  return list;
}

}  // namespace tools
