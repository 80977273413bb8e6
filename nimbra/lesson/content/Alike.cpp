/*
 * Decides which words and pages of a lesson could be taken for each other by name, picture,
 * animation, photo or sound, and thins out the words that may lie beside the one asked for. The
 * comparisons work on records or names; the versions by index get these from LessonContent. Empty
 * names, missing pictures and missing phonemes match nothing, so two records are not alike because
 * both have the same gap. The filters by eye and by ear give their whole list back when too few
 * words would be left.
 */
#include "nimbra/lesson/content/Alike.h"

#include "engine/io/Format.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

using DataTransTool::GetPhotoUrl;

// A sign that is all there is, such as "?", stays.
std::string AsHeard(std::string_view text) {
  // Hyphens turn into spaces first, so "ice-cream" and "ice cream" read alike.
  const std::string words = DealStringSymbol(Replace(std::string(text), "-", " "));
  return ToLower(words.empty() ? Trim(text) : words);
}

bool IsSameFile(const std::string& url, const std::string& other) {
  return !url.empty() && url == other;
}

// The reference points into the record, which must outlive it.
const std::string& NameOf(const Lecture::Word& word) {
  return word.name().empty() ? word.word() : word.name();
}

bool AreDrawnAlike(const Lecture::Word& word, const Lecture::Word& other) {
  return IsSameFile(word.pic_cartoon_color(), other.pic_cartoon_color()) ||
         IsSameFile(word.pic_cartoon_choose(), other.pic_cartoon_choose());
}

// Of the animation on a card; empty if that stands still.
std::string MotionOf(const Lecture::Word& word) {
  return DataTransTool::ExistSpine(word) ? word.animation_square_json() : "";
}

// What stands still could be either: a rabbit that hops is a rabbit, too.
bool MayMoveAlike(const Lecture::Word& word, const Lecture::Word& other) {
  const std::string motion = MotionOf(word), another = MotionOf(other);
  return motion.empty() || another.empty() || motion == another;
}

template <class Record, class... Look>
bool AreTheseTwins(const Record* record, const Record* other, Look... look) {
  // A record is its own twin even if it has neither name nor picture; a null record is nobody's
  // twin.
  return record && other && (record == other || AreTwins(*record, *other, look...));
}

bool WordsAreTwinsAs(Shown as, int word, int other) {
  return word == other ||
         AreTheseTwins(LessonContent().FindWord(word), LessonContent().FindWord(other), as);
}

// Of all letter groups, whatever the letters: "B IY" for "b-ee" and for "B".
std::string SoundsOf(const Lecture::Word& word) {
  std::string sounds;
  if (word.phonemes().empty()) return sounds;
  for (const auto& group : word.phonemes(0).list_value().values()) {
    // The second value of a group lists its phonemes; a shorter group has none to add.
    if (group.list_value().values_size() < 2) continue;
    for (const auto& phoneme : group.list_value().values(1).list_value().values())
      if (!phoneme.string_value().empty()) sounds += phoneme.string_value() + " ";
  }
  return sounds;
}

}  // namespace

bool ReadAlike(std::string_view text, std::string_view other) {
  const std::string heard = AsHeard(text);
  return !heard.empty() && heard == AsHeard(other);
}

// Equal names settle it for every look. Otherwise two words with one drawing but different
// animations are twins as Drawing, not as Moving; if one of them stands still, they are twins as
// both.
bool AreTwins(const Lecture::Word& word, const Lecture::Word& other, Shown as) {
  if (ReadAlike(NameOf(word), NameOf(other)) || ReadAlike(word.word(), other.word())) return true;
  if (as == Shown::Text) return false;
  if (as == Shown::Photo) return IsSameFile(GetPhotoUrl(word), GetPhotoUrl(other));
  return AreDrawnAlike(word, other) && (as == Shown::Drawing || MayMoveAlike(word, other));
}

bool AreTwins(const Lecture::BookPage& page, const Lecture::BookPage& other) {
  return ReadAlike(page.line(), other.line()) || IsSameFile(page.pic(), other.pic());
}

bool HaveOneFigure(const Lecture::Word* word, const Lecture::Word* other, Shown as) {
  if (!word || !other || as == Shown::Text) return false;
  // With a photo of each there are two different pictures; if one is missing, the drawings are
  // compared after all.
  if (as == Shown::Photo && !word->pic_cartoon_live().empty() && !other->pic_cartoon_live().empty())
    return false;
  return AreDrawnAlike(*word, *other) ||
         IsSameFile(word->pic_cartoon_select(), other->pic_cartoon_select());
}

bool SoundAlike(const Lecture::Word* word, const Lecture::Word* other) {
  if (!word || !other) return false;
  const std::string sounds = SoundsOf(*word);
  return !sounds.empty() && sounds == SoundsOf(*other);
}

std::vector<const Lecture::Word*> OthersBeside(const Lecture::Word& asked,
                                               std::vector<const Lecture::Word*> words, Shown as) {
  // Twins go in any case, even if nothing is left; the two steps below can keep what they would
  // drop. `words` must hold no null, since its entries are dereferenced here.
  std::erase_if(words, [&](const auto* word) { return AreTwins(*word, asked, as); });
  // With 5 left, at least 3 must remain: if 2 share the figure they go, if 3 do, all 5 stay.
  words = ApartByEye(words, [&](const auto* word) { return HaveOneFigure(word, &asked, as); });
  return ApartByEar(words, 1, [&](const auto* word) { return SoundAlike(word, &asked); });
}

// A consonant's phoneme bears its name; the names of O and E are phonemes themselves.
bool IsSoundOfLetter(const Lecture::Word* word, std::string_view letter) {
  const std::string name = ToUpper(letter);
  const std::string sound = name == "O" ? "OW" : name == "E" ? "IY" : name;
  // SoundsOf ends each phoneme with a space, so only a single one can match: "OW " does for "o",
  // but "B IY " does not for "b".
  return word && SoundsOf(*word) == sound + " ";
}

bool WordsReadAlike(int word, int other) {
  return word == other || ReadAlike(LessonContent().GetLessonWordName(word),
                                    LessonContent().GetLessonWordName(other));
}

bool WordsAreDrawnAlike(int word, int other) {
  const Lecture::Word* record = LessonContent().FindWord(word);
  const Lecture::Word* another = LessonContent().FindWord(other);
  return word == other || (record && another && AreDrawnAlike(*record, *another));
}

bool WordsAreTwins(int word, int other) { return WordsAreTwinsAs(Shown::Drawing, word, other); }

bool MovingWordsAreTwins(int word, int other) {
  return WordsAreTwinsAs(Shown::Moving, word, other);
}

bool PhotosAreTwins(int word, int other) { return WordsAreTwinsAs(Shown::Photo, word, other); }

bool WordsHaveOneFigure(int word, int other, Shown as) {
  return HaveOneFigure(LessonContent().FindWord(word), LessonContent().FindWord(other), as);
}

bool WordsLookAlike(int word, int other) {
  return WordsAreTwins(word, other) || WordsHaveOneFigure(word, other);
}

bool PagesAreTwins(int page, int other) {
  return page == other ||
         AreTheseTwins(LessonContent().FindPage(page), LessonContent().FindPage(other));
}

bool WordsSoundAlike(int word, int other) {
  return SoundAlike(LessonContent().FindWord(word), LessonContent().FindWord(other));
}

// `asked` is not taken out first: if it has phonemes it goes, for it sounds like itself, but it
// comes back with the rest if fewer than `least` stay.
std::vector<int> ApartByEar(int asked, const std::vector<int>& words, int least) {
  return ApartByEar(words, least, [&](int word) { return WordsSoundAlike(word, asked); });
}

std::vector<int> ApartByEye(int asked, std::vector<int> words, Shown as) {
  // Taken out first, so that it doesn't count towards the half that must remain.
  std::erase(words, asked);
  return ApartByEye(words, [&](int word) { return WordsHaveOneFigure(word, asked, as); });
}

}  // namespace nimbra
