/*
 * Turns a subtitle file into a list of timed lines and looks one up by playing time. Init reads
 * the whole file, decodes it, drops carriage returns and looks only for lines with an arrow, so
 * cue numbers and blank lines need no handling. GetCurrentLine searches that list in file order
 * and gives an empty string where no cue fits, as after a failed Init.
 */
#include "nimbra/lesson/parts/VideoSubtitle.h"

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {
namespace {

constexpr std::string_view kArrow = "-->";
constexpr size_t kMostBytes = 4 << 20;  // a film of three hours has a tenth

// UTF-8, unless the file's first bytes say that it is UTF-16.
std::string Decoded(const std::string& bytes) {
  const bool lowFirst = bytes.starts_with("\xff\xfe");
  if (!lowFirst && !bytes.starts_with("\xfe\xff")) return std::string(WithoutByteOrderMark(bytes));

  std::u32string text;
  for (size_t at = 2; at + 1 < bytes.size(); at += 2) {
    const char32_t unit = uint8_t(bytes[at + lowFirst]) << 8 | uint8_t(bytes[at + !lowFirst]);
    const bool endsAPair = (unit & 0xfc00) == 0xdc00 && !text.empty() && text.back() >> 10 == 0x36;
    if (endsAPair) {
      // The first half of a pair was stored as it stood and is completed here: D83D, then DE00,
      // gives 0x10000 + 0xF400 + 0x200 = 0x1F600.
      text.back() = 0x10000 + ((text.back() & 0x3ff) << 10 | (unit & 0x3ff));
    } else {
      text += unit;
    }
  }
  return EncodeUtf8(text);
}

// "hh:mm:ss,mmm"
std::optional<float> ParseTime(std::string_view text) {
  const std::vector<std::string> halves = Split(text, ',');
  const std::vector<std::string> clock = Split(halves[0], ':');
  if (halves.size() < 2 || clock.size() != 3) return {};
  const auto hours = ParseInt(clock[0]), minutes = ParseInt(clock[1]), seconds = ParseInt(clock[2]);
  const auto milliseconds = ParseFloat(halves[1]);
  if (!hours || !minutes || !seconds || !milliseconds) return {};
  // "00:01:02,500" gives 60 + 2 + 0.5 = 62.5 seconds.
  return *hours * 3600.0 + *minutes * 60.0 + *seconds + *milliseconds / 1000;
}

}  // namespace

void VideoSubtitle::Init(const std::filesystem::path& path) {
  subtitleInfos.clear();
  const std::optional<std::string> bytes = ReadFile(path);
  if (!bytes) return Print("Video Srt File Not Exists :{0}", path);
  if (bytes->size() > kMostBytes) return PrintError("The subtitles {0} are too big", path);

  const std::vector<std::string> lines = Split(Replace(Decoded(*bytes), "\r", ""), '\n');
  for (size_t at = 0; at < lines.size(); ++at) {
    if (!Contains(lines[at], kArrow)) continue;
    const std::vector<std::string> times = Split(lines[at], kArrow);
    const std::optional<float> start = ParseTime(times[0]), end = ParseTime(times[1]);
    if (start && end) {
      // Stepping on takes the text line and keeps the scan from reading it as times. A file that
      // ends after the times gives an empty text.
      subtitleInfos.push_back({*start, *end, ++at < lines.size() ? lines[at] : ""});
    } else {
      PrintError("A subtitle has no readable times: {0}", lines[at]);
    }
  }
}

std::string VideoSubtitle::GetCurrentLine(double time) const {
  for (const SubtitleInfo& cue : subtitleInfos) {
    // Both ends count, so at the moment where two cues meet the earlier one in the list is shown.
    if (cue.StartTime <= time && time <= cue.EndTime) return cue.SubtitleText;
  }
  return {};
}

}  // namespace nimbra
