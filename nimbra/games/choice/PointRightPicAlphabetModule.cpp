#include "nimbra/games/choice/PointRightPicAlphabetModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/Audible.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

constexpr int kMostInRow = 6;
constexpr float kFlightAfter = 0.9f, kFlightSeconds = 0.7f, kGrown = 3;
constexpr float kBetweenInRow = 0.35f, kHopScale = 1.25f;
constexpr float kFinaleSeconds = 0.6f, kRowGrows = 1.6f, kBoardShrinks = 0.82f;
constexpr float kRoomOfRow = 800;
constexpr float kAbove = 40;  // the title's place is free then

// "M" is the letter of "m" and of "Mm".
bool IsLetterOf(const std::string& letter, const std::string& word) {
  return ToLower(word) == ToLower(letter) || ToLower(word) == ToLower(letter + letter);
}

}  // namespace

void PointRightPicAlphabetModule::Describe(Fields& fields) {
  PointRightPicModule::Describe(fields);
  fields("_optionTextures", _optionTextures)("OptionLetters", OptionLetters);
  fields("Thing", Thing)("Little", Little)("ContentGO", ContentGO);
}

void PointRightPicAlphabetModule::ListEntries() {
  LoadAvailablePagesRangeUnSort();
  words_ = AvailableWords();
  for (int entry = 0; entry < std::ssize(_optionTextures) + std::ssize(words_); ++entry) {
    _wordIndexList.push_back(entry);
    const int word = WordOf(entry);
    if (word == kNoWord || Audible({word}).empty()) continue;
    _rightWordIndexList.push_back(entry);
    if (AvailablePages.empty() && LessonContent().IsSkipWord(word))
      _bothUpperLower.push_back(entry);
  }
  ShuffleInPlace(_rightWordIndexList);
  TotalStar = kStarsPerWord * (std::ssize(_rightWordIndexList) + std::ssize(_bothUpperLower));
}

bool PointRightPicAlphabetModule::NextWord() {
  const bool hasNext = PointRightPicModule::NextWord();
  if (hasNext) {
    ShowSoftly(PlateOf(*Thing->object), false);
  } else {
    if (LessonText) PlateOf(*LessonText->object).SetActive(false);  // nothing is left to find
    Tell(ShowRow());
  }
  return hasNext;
}

// The letter's second picture shows something that begins with it.
void PointRightPicAlphabetModule::Celebrate(WordPicture& found, float) {
  flight_ = StartRoutine(LineUp(found.object, RightWord()));
  if (LessonContent().GetLessonWordCartoonLivePicUrl(RightWord()).empty()) return;
  Thing->ShowStill(RightWord());
  PlateOf(*Thing->object).SetActive(true);
}

// A little copy flies down to those that were found before. When the row is full, it takes the
// oldest one's place.
Routine PointRightPicAlphabetModule::LineUp(Ref<SceneObject> card, int word) {
  co_await Seconds(kFlightAfter);
  const Vec3 from = card->Position();
  SceneObject* row = Little->Parent();
  const int places = std::min(TotalStar / kStarsPerWord, kMostInRow);
  const int place = linedUp_++ % places;
  if (place == std::ssize(row_)) row_.emplace_back(Little->Clone(row)->FindBelow<WordPicture>());

  SceneObject* copy = row_[place]->object->Parent();
  Dissolve(copy);
  row_[place]->ShowStill(word);
  copy->SetActive(true);
  copy->SetLocalPosition({row->Size().x / kMostInRow * (place - (places - 1) / 2.0f), 0, 0});
  Tween::Scale(copy, kGrown, kFlightSeconds).From().With(Ease::InOutSine);
  co_await Tween::Move(copy, from, kFlightSeconds).From().With(Ease::InOutSine);
}

// The last letter gives way to the row, which grows upwards between the friends.
void PointRightPicAlphabetModule::MakeRoomForRow() {
  SceneObject* row = Little->Parent();
  const auto xOf = [this](int place) { return row_[place]->object->Parent()->LocalPosition().x; };
  const float first = xOf(0), last = xOf(row_.size() - 1), height = row->Size().y;
  const float grown = std::min(kRowGrows, kRoomOfRow / (last - first + height));
  const Vec3 way{-grown * (first + last) / 2, height / 2 * (grown - 1), 0};
  Tween::MoveLocal(row, row->LocalPosition() + way, kFinaleSeconds).With(Ease::InOutSine);
  Tween::Scale(row, grown, kFinaleSeconds).With(Ease::InOutSine);

  const Vec3 scale = ContentGO->LocalScale();
  const float risen = ContentGO->Size().y / 2 * scale.y * (1 - kBoardShrinks) + kAbove;
  Tween::MoveLocal(ContentGO, ContentGO->LocalPosition() + Vec3{0, risen, 0}, kFinaleSeconds)
      .With(Ease::InOutSine);
  Tween::Scale(ContentGO, scale * kBoardShrinks, kFinaleSeconds).With(Ease::InOutSine);
}

// One after the other shows what begins with it, and then itself again.
Routine PointRightPicAlphabetModule::ShowRow() {
  co_await flight_;  // she may have nothing to say to the last letter
  if (row_.empty()) co_return;
  MakeRoomForRow();
  co_await Seconds(kFinaleSeconds);
  for (bool thing = true;; thing = !thing) {
    for (WordPicture* picture : row_) {
      const int word = picture->Word();
      if (LessonContent().GetLessonWordCartoonLivePicUrl(word).empty()) continue;
      picture->kind = thing ? WordPicture::Kind::Live : WordPicture::Kind::Choose;
      picture->ShowStill(word);
      Tween::Scale(picture->object->Parent(), kHopScale, kBetweenInRow).From().With(Ease::OutBack);
      co_await Seconds(kBetweenInRow);
    }
    co_await Seconds(kBetweenInRow);
  }
}

std::vector<int> PointRightPicAlphabetModule::EntriesBeside(int asked) const {
  const auto isBothCases = [this](int entry) { return std::ranges::count(_bothUpperLower, entry); };
  std::vector<int> entries = PointRightPicModule::EntriesBeside(asked);
  std::erase_if(entries, [&](int entry) {
    return WordOf(entry) != kNoWord && entry != asked && (isBothCases(asked) || isBothCases(entry));
  });
  return entries;
}

// The screen's pictures come before the words, and each shows a letter of its own.
bool PointRightPicAlphabetModule::AreAlike(int entry, int other) const {
  const auto [first, second] = std::minmax(entry, other);
  if (WordOf(second) == kNoWord) return first == second;
  if (WordOf(first) == kNoWord) return IsLetterOf(OptionLetters.at(first), NameOf(WordOf(second)));
  return WordsAreTwins(WordOf(first), WordOf(second));
}

bool PointRightPicAlphabetModule::SoundTheSame(int entry, int other) const {
  if (WordOf(entry) != kNoWord) return PointRightPicModule::SoundTheSame(entry, other);
  return IsSoundOfLetter(EntryRecord(other), OptionLetters.at(entry));
}

int PointRightPicAlphabetModule::WordOf(int entry) const {
  const int place = entry - std::ssize(_optionTextures);
  return place < 0 ? kNoWord : words_[place];
}

// The letters are read, whatever is drawn with them.
Shown PointRightPicAlphabetModule::ShownAs() const { return Shown::Text; }

void PointRightPicAlphabetModule::ShowPicture(WordPicture& picture, int entry) const {
  if (WordOf(entry) != kNoWord) return picture.ShowStill(WordOf(entry));
  picture.Clear();
  picture.Picture->texture = _optionTextures[entry];
  picture.Picture->SetEnabled(true);
}

}  // namespace nimbra
