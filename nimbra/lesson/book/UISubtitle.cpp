/*
 * Shows a line of text and recolours it through colour tags, by how far a reading has come or by
 * the scores of its words. SetText keeps the line as UTF-32 in _currentText, and positions count
 * its characters, so that Piece can cut it without splitting one. StartKaraoke drives
 * UpdateSubtitle over time, while scores go through FindSpans to ColorByScores. A change of colour
 * builds the label's whole text anew; _currentText stays without tags. A new line stops the
 * karaoke and clears the marks.
 */
#include "nimbra/lesson/book/UISubtitle.h"

#include <algorithm>
#include <functional>
#include <optional>

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/book/WordMarker.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {
namespace {

constexpr char kDefault[] = "Default";
constexpr char kGreen[] = "37c80eff", kDark[] = "333333ff", kRed[] = "ff4242ff";
constexpr char kBlack[] = "000000ff", kPale[] = "d8d8d8ff";

std::string Colored(std::string_view color, const std::string& text) {
  return Format("<color=#{0}>{1}</color>", color, text);
}

const char* ColorOfScore(float score, bool isFinal) {
  if (score >= Const::S().THRESHOLD3) return kGreen;
  return score >= Const::S().RIGHT_SCORE || !isFinal ? kDark : kRed;
}

// A line as the evaluator got it, and for each of its characters the place in the line.
struct Cleaned {
  explicit Cleaned(const std::u32string& line) {
    for (size_t place = 0; place < line.size(); ++place) {
      text += DecodeUtf8(RecordManager::ReplaceSymbol(ToLower(EncodeUtf8(line[place]))));
      // A character may come out as none or several. If the apostrophe of "it's" drops out, text
      // is "its" and places is 0, 1, 3.
      places.resize(text.size(), place);
    }
  }

  std::u32string text;
  std::vector<size_t> places;
};

struct Span {
  size_t start;  // in the line; it reaches to the next one
  float score;
};

// A word that is not found after the one before it gets none. Nothing for a score that is no
// number.
std::optional<std::vector<Span>> FindSpans(const std::u32string& line, const std::string& details) {
  const Cleaned cleaned(line);
  std::vector<Span> spans;
  size_t from = 0;
  for (const std::string& entry : Split(details, ',')) {
    const std::vector<std::string> halves = Split(entry, ':');
    const std::optional<float> score = halves.size() > 1 ? ParseFloat(halves[1]) : std::nullopt;
    if (!score) return std::nullopt;

    const std::u32string word = DecodeUtf8(Replace(ToLower(Trim(halves[0])), "'", ""));
    const size_t found = word.empty() ? word.npos : cleaned.text.find(word, from);
    if (found == word.npos) continue;
    spans.push_back({cleaned.places[found], *score});
    // The search goes on behind the word, so a repeated one finds its next place: in "the cat the
    // dog" the second "the" is found at 8, not at 0.
    from = found + word.size();
  }
  return spans;
}

bool IsWord(const std::string& shown, const std::string& word) {
  const auto bare = [](const std::string& text) {
    return Trim(RecordManager::ReplaceSymbol(text));
  };
  return !word.empty() && bare(ToLower(shown)) == bare(word);
}

// Or its plural: "ant" in "Ants", but not in "pants", nor "I" in "is".
bool IsWholeWord(std::u32string_view line, size_t at, size_t end) {
  if (at > 0 && IsWordCharacter(line[at - 1])) return false;
  const auto next = std::find_if_not(line.begin() + end, line.end(), IsWordCharacter);
  const std::u32string_view ending(line.begin() + end, next);
  return ending.empty() || (end - at > 2 && (ending == U"s" || ending == U"es"));
}

}  // namespace

void UISubtitle::Describe(Fields& fields) {
  fields("LineText", LineText)("Marker", Optional(Marker));
}

void UISubtitle::OnCreate() {
  _bgColor = "666666";
  LineText->color = Color{0, 0, 0, 1};
}

void UISubtitle::SetText(const std::string& text, E_Sub_CDMode) {
  // The karaoke must stop first, or it would go on colouring the new line by the old time.
  StopKaraoke();
  _strIndex = 0;
  _updated = false;
  isColored_ = false;
  _currentText = DecodeUtf8(text);
  LineText->SetText(Unread(text));
}

void UISubtitle::SetDefaultText(const std::string& text, E_Sub_CDMode cdMode) {
  // This stays so for later lines, too: from here on Unread adds no tag.
  _bgColor = kDefault;
  SetText(text, cdMode);
}

void UISubtitle::SetBestFit(bool bestFit) { LineText->SetBestFit(bestFit); }

std::string UISubtitle::Piece(size_t from, size_t to) const {
  return EncodeUtf8(std::u32string_view(_currentText).substr(from, to - from));
}

std::string UISubtitle::Unread(const std::string& text) const {
  return _bgColor == kDefault ? text : Colored(_bgColor, text);
}

// --- Reading along ---

void UISubtitle::UpdateSubtitle(float percent, bool readTurnColor) {
  const int read = static_cast<int>(std::clamp(percent, 0.0f, 1.0f) * _currentText.size());
  // Set on each call, so that a subclass sees whether this one has moved the position. Half of 11
  // characters gives 5, since fractions are cut off.
  _updated = std::exchange(_strIndex, read) != read;
  if (!_updated || !readTurnColor) return;
  isColored_ = read > 0;
  LineText->SetText(Colored(_fillColor, Piece(0, read)) + Unread(Piece(read)));
}

void UISubtitle::StartKaraoke(float seconds, bool readTurnColor) {
  StopKaraoke();
  if (seconds <= 0) return;
  if (!readTurnColor) MarkWords(seconds);
  karaoke_ = StartRoutine(
      Over(seconds, [this, readTurnColor](float share) { UpdateSubtitle(share, readTurnColor); }));
}

void UISubtitle::StopKaraoke() {
  karaoke_.Stop();
  if (Marker) Marker->Clear();
}

void UISubtitle::MarkWords(float seconds) {
  if (Marker) Marker->Follow(Piece(0), seconds, isColored_);
}

// --- Colours ---

void UISubtitle::SetColor(const std::string& details) {
  Print("---SetColor:{0}", details);
  ColorByScores(details, true);
}

void UISubtitle::ContinueSetColor(const std::string& details) {
  Print("----ContinueSetColor:{0}", details);
  ColorByScores(details, false);
}

void UISubtitle::ColorByScores(const std::string& details, bool isFinal) {
  Print("---_currentText:{0}", Piece(0));
  std::vector<Span> spans = FindSpans(_currentText, details).value_or(std::vector<Span>());
  // If an entry has no number, or no word is found, then line, marks and ShareRead stay as they
  // are.
  if (spans.empty()) return;
  // Marks are asked for before Clear takes them away.
  if (isFinal || (Marker && Marker->HasMarks())) Dissolve(object);
  if (Marker) Marker->Clear();
  isColored_ = true;

  // An opening quote joins the first word; words before it that have no score stay as they were.
  const auto firstWord = _currentText.begin() + spans[0].start;
  if (std::none_of(_currentText.begin(), firstWord, IsWordCharacter)) spans[0].start = 0;
  std::string line = spans[0].start > 0 ? Unread(Piece(0, spans[0].start)) : "";
  for (size_t i = 0; i < spans.size(); ++i) {
    const size_t end = i + 1 < spans.size() ? spans[i + 1].start : _currentText.size();
    line += Colored(ColorOfScore(spans[i].score, isFinal), Piece(spans[i].start, end));
  }
  LineText->SetText(line);

  const auto hasPassed = [](const Span& span) { return span.score >= Const::S().RIGHT_SCORE; };
  const auto next = std::find_if(spans.rbegin(), spans.rend(), hasPassed).base();
  ShareRead = isFinal || next == spans.end() ? 1 : float(next->start) / _currentText.size();
}

void UISubtitle::HighLightWord(const std::string& line, const std::string& word) {
  std::vector<std::string> rows = Split(line, '\n');
  for (std::string& row : rows) {
    std::vector<std::string> words = Split(Replace(row, "\t", " "), ' ');
    std::erase(words, "");
    for (std::string& shown : words) {
      // The pale tag that encloses everything is closed before the word and opened again behind
      // it, so the tags never nest.
      if (IsWord(shown, word))
        shown = Format("</color>{0}<color=#{1}>", Colored(kBlack, shown), kPale);
    }
    row = Join(words, " ");
  }
  // A match at the very start or end leaves a pale pair with nothing in it, which is removed.
  LineText->SetText(Replace(Colored(kPale, Join(rows, "\n")), Colored(kPale, ""), ""));
}

void UISubtitle::SetWhichWordColor(const std::string& word, const std::string& color) {
  // Places in the lower-case text also cut the original, so lowering must keep the number of
  // characters.
  const std::string text = ToLower(Piece(0));
  const size_t length = CharacterCount(word);
  std::vector<size_t> places = GetIndex(text, ToLower(word));
  const auto isWhole = [&, all = DecodeUtf8(text)](size_t at) {
    return IsWholeWord(all, at, at + length);
  };
  // In "Ants want pants", "ant" stands at 0, 6 and 11; only the one at 0 is whole, so the others
  // go. If none were, all would stay.
  if (std::ranges::any_of(places, isWhole)) std::erase_if(places, std::not_fn(isWhole));

  std::string line;
  size_t from = 0;
  for (const size_t at : places) {
    const size_t end = at + length;
    line += Colored(kBlack, Piece(from, at)) + Colored(color, Piece(at, end));
    from = end;
  }
  LineText->SetText(line + Colored(kBlack, Piece(from)));
}

std::vector<size_t> UISubtitle::GetIndex(const std::string& text, const std::string& word,
                                         size_t start) {
  const std::u32string all = DecodeUtf8(text), sought = DecodeUtf8(word);
  std::vector<size_t> places;
  // An empty word would be found again and again at the same place, without end.
  if (sought.empty()) return places;
  for (size_t at; (at = all.find(sought, start)) != all.npos; start = at + sought.size())
    places.push_back(at);
  return places;
}

}  // namespace nimbra
