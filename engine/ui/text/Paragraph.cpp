/*
 * Turns a text into coloured glyphs with positions, and breaks it into lines. The constructor
 * reads the tags and shapes runs of one font into a single long line, where `starts_` holds the
 * pen before each character and after the last, in ems. The width of a stretch is then the
 * difference of two entries, so `BreakEvenly` can try many widths without shaping again. A line is
 * only a range of characters with its width.
 */
#include "engine/ui/text/Paragraph.h"

#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/io/Format.h"
#include "engine/ui/text/Font.h"

namespace engine {
namespace {

constexpr std::u32string_view kColorTag = U"<color=";
constexpr std::u32string_view kColorEndTag = U"</color>";
constexpr size_t kLongestColorTag = std::u32string_view(U"<color=#rrggbbaa>").size();

// Chinese punctuation keeps to its neighbour.
constexpr std::u32string_view kNeverStartsLine = U"，。、！？；：）》」』】”’…,.!?;:)";
constexpr std::u32string_view kNeverEndsLine = U"（《「『【“‘(";

constexpr std::u32string_view kSentenceEnds = U".!?";
constexpr float kEvenness = 0.25f;       // to which lines are made alike, in ems
constexpr float kSentenceSlack = 1.25f;  // how much longer a line may be to end with its sentence

constexpr int kLongestWord = 24;  // what goes on for longer is an address, and may be cut
constexpr float kSlack = 0.001f;  // a text fits the width that it asked for, however that rounds

bool IsChinese(char32_t c) {
  return (c >= 0x2E80 && c <= 0x9FFF) || (c >= 0xF900 && c <= 0xFAFF) ||
         (c >= 0xFF00 && c <= 0xFFEF);
}

bool IsBlank(char32_t c) { return c == U' ' || c == U'\t' || c == U'\r' || c == U'\u3000'; }

bool MayBreakBetween(char32_t before, char32_t after) {
  if (IsBlank(after)) return false;
  if (IsBlank(before) || before == U'-') return true;
  // No break parts 好 from a 。 after it, which would start a line; between 好 and a Latin letter
  // there may be one.
  return (IsChinese(before) || IsChinese(after)) &&
         kNeverStartsLine.find(after) == kNeverStartsLine.npos &&
         kNeverEndsLine.find(before) == kNeverEndsLine.npos;
}

// The colour of the opening tag that `text` starts with.
std::optional<Color> TagColor(std::u32string_view text) {
  if (!text.starts_with(kColorTag)) return {};
  // Looks no further than the longest tag, so a stray opening does not swallow text up to some
  // distant ">".
  const size_t end = text.substr(0, kLongestColorTag).find(U'>');
  if (end == text.npos) return {};
  return Color::FromHex(EncodeUtf8(text.substr(kColorTag.size(), end - kColorTag.size())));
}

}  // namespace

Paragraph::Paragraph(std::string_view text, bool richText, bool bold) {
  ReadTags(DecodeUtf8(text), richText);

  // Each run of one font is shaped by itself; control characters take no room.
  const auto fontAt = [&](int i) {
    return characters_[i] < U' ' ? nullptr : &Service<Fonts>().For(characters_[i], bold);
  };
  for (int begin = 0, end = 0; begin < CharacterCount(); begin = end) {
    Font* font = fontAt(begin);
    while (end < CharacterCount() && fontAt(end) == font) ++end;
    if (font) Shape(*font, begin, end);
    // Gives the characters of a run without a font no width; after `Shape` it changes nothing.
    starts_.resize(end + 1, starts_.back());
  }
}

void Paragraph::ReadTags(std::u32string_view text, bool richText) {
  // The bottom entry stands for no tag and is never popped. A closing tag without an opening one
  // therefore stays in the text, as do all tags when `richText` is off.
  std::vector<std::optional<Color>> open{std::nullopt};
  while (!text.empty()) {
    if (const auto color = richText ? TagColor(text) : std::nullopt) {
      open.push_back(color);
      text.remove_prefix(text.find(U'>') + 1);
    } else if (open.size() > 1 && text.starts_with(kColorEndTag)) {
      open.pop_back();
      text.remove_prefix(kColorEndTag.size());
    } else {
      characters_ += text[0] == U'\t' ? U' ' : text[0];
      colors_.push_back(open.back());
      text.remove_prefix(1);
    }
  }
}

void Paragraph::Shape(Font& font, int begin, int end) {
  float pen = starts_.back();
  for (const Font::Glyph& glyph : font.Shape({&characters_[begin], size_t(end - begin)})) {
    const int character = begin + glyph.character;
    // Characters that the previous glyph also stands for start where it ends. A second glyph of
    // the same character, such as an accent, changes nothing here.
    starts_.resize(character + 1, pen);
    if (glyph.id == Font::kMissing) {  // it would be an empty box
      Service<Fonts>().TellWhatIsMissing({&characters_[character], size_t(end - character)}, font);
      continue;
    }
    glyphs_.push_back(
        {&font, glyph.id, character, glyph.offset + Vec2(pen, 0), colors_[character]});
    pen += glyph.advance;
  }
  starts_.resize(end + 1, pen);
}

std::vector<Paragraph::Line> Paragraph::Break(float width) const {
  std::vector<Line> lines;
  int begin = 0;
  const auto cut = [&](int end, int next) {
    lines.push_back({begin, end, starts_[end] - starts_[begin]});
    begin = next;
  };
  for (int at = 0; at < CharacterCount();) {
    if (characters_[at] == U'\n') {
      cut(at, at + 1);
      ++at;
      continue;
    }
    const int next = NextBreak(at);
    // With one em to a character and a width of 4, "aa bb" first fits "aa " as 2, for blanks at
    // the end don't count. "bb" would end at 5, so the line is cut after "aa" and the next starts
    // at "bb". A piece too wide by itself overflows, as there is nothing before it to cut off.
    const bool fits = starts_[WithoutBlanks(at, next)] - starts_[begin] <= width + kSlack;
    if (const int end = WithoutBlanks(begin, at); !fits && end > begin) cut(end, at);
    at = next;
  }
  // Runs for an empty text and after a final line feed too, so there is at least one line.
  cut(CharacterCount(), 0);
  return lines;
}

std::vector<Paragraph::Line> Paragraph::BreakEvenly(float width) const {
  std::vector<Line> lines = Break(width);
  if (lines.size() < 2) return lines;

  float enough = std::ranges::max(lines, {}, &Line::width).width;
  // Halves the gap between a width that takes more lines and one that doesn't, and keeps the last
  // lines that did not grow in number. From 8 ems this takes five rounds.
  for (float tooNarrow = 0; enough - tooNarrow > kEvenness;) {
    const float tried = (tooNarrow + enough) / 2;
    std::vector<Line> narrower = Break(tried);
    if (narrower.size() > lines.size()) {
      tooNarrow = tried;
    } else {
      lines = std::move(narrower);
      enough = tried;
    }
  }
  if (lines.size() > 2 || characters_.find(U'\n') != characters_.npos) return lines;
  // Evened lines of 8 ems may grow to 10 to part after a sentence, but not beyond `width`.
  std::vector<Line> sentences = BreakAfterSentence(std::min(width, enough * kSentenceSlack));
  return sentences.empty() ? lines : sentences;
}

// Empty when there is no such place that leaves both lines within `width`.
std::vector<Paragraph::Line> Paragraph::BreakAfterSentence(float width) const {
  const int count = CharacterCount();
  // Takes the first place that fits, not the most even one. The bounds keep both lines from being
  // empty, and the blank between belongs to neither.
  for (int end = 1; end + 1 < count; ++end) {
    if (characters_[end] != U' ' || kSentenceEnds.find(characters_[end - 1]) == kSentenceEnds.npos)
      continue;
    const Line first{0, end, starts_[end]};
    const Line second{end + 1, count, starts_[count] - starts_[end + 1]};
    if (std::max(first.width, second.width) <= width) return {first, second};
  }
  return {};
}

// Where the word at `from` ends, with the blanks after it.
int Paragraph::NextBreak(int from) const {
  int at = from + 1;
  for (; at < CharacterCount() && characters_[at] != U'\n'; ++at) {
    if (MayBreakBetween(characters_[at - 1], characters_[at])) break;
    // 30 letters in a row come as 24 and 6. Blanks are not cut off, so they stay with the piece
    // before them.
    if (at - from >= kLongestWord && !IsBlank(characters_[at])) break;
  }
  return at;
}

int Paragraph::WithoutBlanks(int begin, int end) const {
  while (end > begin && IsBlank(characters_[end - 1])) --end;
  return end;
}

}  // namespace engine
