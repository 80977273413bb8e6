/*
 * Cuts a sentence into words and sets them in centred lines on a plank, with a slot and a loose
 * piece at the same spot for each word. ShowSentence leads: it destroys the old pairs, makes new
 * ones through DealWordText, then wraps, shrinks and places them. MovingText holds the pieces in
 * reading order, kept gaps included, and is what Wrap measures. Lengths are in the object's own
 * units, so whatever should look the same on screen is divided by the shrink factor.
 */
#include "nimbra/games/sentence/CreatWord.h"

#include <algorithm>
#include <cctype>

#include "engine/core/Fields.h"
#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"

namespace nimbra {
namespace {

constexpr float kShrinkStep = 0.95f;
constexpr float kPlankEnds = 36;

bool HasTitle(const std::string& word) {
  constexpr std::string_view kTitles[] = {"Mr.", "Mrs.", "Ms.", "Dr.", "St.", "Mt."};
  return std::ranges::any_of(kTitles, [&](auto title) { return Contains(word, title); });
}

// "a.m.", "U.S.A."
bool HasInitials(const std::string& word) {
  const auto isLetter = [](unsigned char sign) { return std::isalpha(sign) != 0; };
  const auto areLetters = [&](char one, char next) { return isLetter(one) && isLetter(next); };
  const size_t stop = word.find('.');
  // The sign after a stop at the end is the string's closing zero, which is no letter, so "I."
  // doesn't count. "cat.It" fails because it has two letters side by side.
  return stop != word.npos && isLetter(word[stop + 1]) &&
         std::ranges::adjacent_find(word, areLetters) == word.end();
}

// Not that of "9.30", but that of "a cat.It is red.", where only a space is missing.
size_t FullStop(const std::string& word) {
  if (HasTitle(word) || HasInitials(word)) return word.npos;
  const auto isSmall = [](unsigned char sign) { return std::islower(sign) || std::isdigit(sign); };
  size_t stop = word.find('.');
  while (stop != word.npos && isSmall(word[stop + 1])) stop = word.find('.', stop + 1);
  return stop;
}

}  // namespace

void CreatWord::Describe(Fields& fields) {
  fields("StartPo", StartPo)("WordTextPrefab", WordTextPrefab)("PiecePrefab", PiecePrefab);
  fields("Plate", Plate)("space", space)("LineHeight", LineHeight)("MinWordSize", MinWordSize);
  fields("LayoutScale", LayoutScale)("KeepsEmptyWords", KeepsEmptyWords);
  fields("LinesAtFullSize", LinesAtFullSize);
}

std::vector<std::string> CreatWord::WordsOf(const std::string& sentence) {
  std::vector<std::string> words;
  for (const std::string& word : Split(Replace(sentence, "\n", " "), ' ')) {
    const size_t end = FullStop(word);
    // Without a full stop, end is npos and the whole word is taken; otherwise the stop is cut off
    // and the rest of the sentence dropped.
    words.push_back(Trim(word.substr(0, end)));
    if (end != word.npos) break;
  }
  return words;
}

Refs<AroundWord> CreatWord::ShowSentence(const std::string& sentence) {
  for (AroundWord* piece : std::exchange(MovingText, {})) {
    piece->ResoultTarget->Destroy();
    piece->object->Destroy();
  }

  Refs<AroundWord> worded, signs;
  for (const std::string& word : WordsOf(sentence)) {
    if (word.empty() && !KeepsEmptyWords) continue;
    AroundWord* piece = DealWordText(word);
    const bool isWord = std::ranges::any_of(DecodeUtf8(word), IsWordCharacter);
    if (!word.empty()) (isWord ? worded : signs).push_back(piece);
  }

  // The plank covers nothing above it and never leaves the screen, where no slot could be filled.
  const auto plank = [this](int count) { return count * LineHeight + LineHeight / 3; };
  shownScale_ = 1;
  std::vector<Line> lines = Wrap(object->Size().x);
  // With lines of 110, three need about 367 units and four about 477, so four lines take six
  // steps, to 0.735. It may end sooner, as a smaller scale gives wider lines and so perhaps fewer
  // of them.
  while (plank(lines.size()) * shownScale_ > plank(LinesAtFullSize)) {
    shownScale_ *= kShrinkStep;
    lines = Wrap(object->Size().x / shownScale_);
  }
  // Kept from the first sentence, so the shrinking of one doesn't add to that of the next.
  if (!fullScale_) fullScale_ = object->LocalScale();
  object->SetLocalScale(*fullScale_ * shownScale_);

  const float width = object->Size().x / shownScale_;
  const Vec3 start = StartPo->LocalPosition() / shownScale_;
  // StartPo marks the first of three lines, so the middle is one line lower, as measured at full
  // size.
  const float middle = start.y - LineHeight / shownScale_;
  // A line's length includes a space after its last word, which is given back here: with a width
  // of 1000 and a length of 660, of which 60 is that space, the words start 200 from the left.
  for (int i = 0; i < std::ssize(lines); ++i)
    Place(lines[i], start.x + (width - lines[i].length + space) / 2,
          middle - FromMiddle(i, lines.size()) * LineHeight);
  Plate->SetSize({width + kPlankEnds, plank(lines.size())});
  Plate->SetLocalPosition({0, middle, 0});
  for (AroundWord* piece : MovingText) piece->object->MoveToLast();  // over all slots
  return worded.empty() ? signs : worded;
}

Vec3 CreatWord::TopOfPlate() const { return Plate->ToWorld({0, Plate->LocalRect().max.y, 0}); }

AroundWord* CreatWord::DealWordText(const std::string& word) {
  const auto piece = PiecePrefab->object->Clone(object)->Get<AroundWord>();
  piece->ResoultTarget = WordTextPrefab->object->Clone(object);
  for (SceneObject* place : Refs<SceneObject>{piece->object, piece->ResoultTarget}) {
    Text& text = *place->FindBelow<Text>();
    text.SetText(word);
    place->SetWidth(std::max(MinWordSize, text.PreferredWidth()));
    place->SetLocalScale(AroundWord::kRestScale);
    // An empty word is hidden but keeps its width, and so leaves a gap in the line.
    place->SetActive(!word.empty());
  }
  MovingText.push_back(piece);
  return piece;
}

float CreatWord::RoomOf(const AroundWord& piece) const {
  return piece.object->Size().x * LayoutScale + space;
}

// A word that is too wide by itself still gets a line.
std::vector<CreatWord::Line> CreatWord::Wrap(float width) const {
  // Starting with one line means that a sentence without pieces still gets a plank one line high.
  std::vector<Line> lines(1);
  for (AroundWord* piece : MovingText) {
    if (!lines.back().pieces.empty() && lines.back().length + RoomOf(*piece) >= width)
      lines.emplace_back();
    lines.back().pieces.push_back(piece);
    lines.back().length += RoomOf(*piece);
  }
  return lines;
}

void CreatWord::Place(const Line& line, float x, float y) {
  for (AroundWord* piece : line.pieces) {
    // Pieces are set by their middle: a word 100 wide takes 80 at the scale of 0.8, so it stands
    // 40 to the right of x, and the next starts 140 further on.
    const Vec3 place{x + (RoomOf(*piece) - space) / 2, y, 0};
    piece->object->SetLocalPosition(place);
    piece->ResoultTarget->SetLocalPosition(place);
    x += RoomOf(*piece);
  }
}

}  // namespace nimbra
