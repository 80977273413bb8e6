#include "nimbra/games/choice/PointRightPicAlphabetModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/WordPicture.h"

namespace nimbra {
namespace {

// "M" is the letter of "m" and of "Mm".
bool IsLetterOf(const std::string& letter, const std::string& word) {
  return ToLower(word) == ToLower(letter) || ToLower(word) == ToLower(letter + letter);
}

}  // namespace

void PointRightPicAlphabetModule::Describe(Fields& fields) {
  PointRightPicModule::Describe(fields);
  fields("_optionTextures", _optionTextures)("OptionLetters", OptionLetters);
  fields("Thing", Thing);
}

void PointRightPicAlphabetModule::ListEntries() {
  LoadAvailablePagesRangeUnSort();
  words_ = AvailableWords();
  for (int entry = 0; entry < std::ssize(_optionTextures) + std::ssize(words_); ++entry) {
    _wordIndexList.push_back(entry);
    const int word = WordOf(entry);
    if (word == kNoWord) continue;
    _rightWordIndexList.push_back(entry);
    if (AvailablePages.empty() && LessonContent().IsSkipWord(word))
      _bothUpperLower.push_back(entry);
  }
  ShuffleInPlace(_rightWordIndexList);
  TotalStar = kStarsPerWord * (std::ssize(_rightWordIndexList) + std::ssize(_bothUpperLower));
}

bool PointRightPicAlphabetModule::NextWord() {
  const bool hasNext = PointRightPicModule::NextWord();
  if (hasNext) Thing->object->Parent()->SetActive(false);
  return hasNext;
}

// The letter's second picture shows something that begins with it.
void PointRightPicAlphabetModule::Celebrate(WordPicture&, float) {
  if (LessonContent().GetLessonWordCartoonLivePicUrl(RightWord()).empty()) return;
  Thing->ShowStill(RightWord());
  Thing->object->Parent()->SetActive(true);
}

std::vector<int> PointRightPicAlphabetModule::EntriesBeside(int asked) const {
  const auto isBothCases = [this](int entry) { return std::ranges::count(_bothUpperLower, entry); };
  std::vector<int> entries = _wordIndexList;
  std::erase_if(entries, [&](int entry) {
    if (WordOf(entry) == kNoWord) return IsLetterOf(OptionLetters.at(entry), NameOf(WordOf(asked)));
    return entry != asked && (isBothCases(asked) || isBothCases(entry));
  });
  return entries;
}

int PointRightPicAlphabetModule::WordOf(int entry) const {
  const int place = entry - std::ssize(_optionTextures);
  return place < 0 ? kNoWord : words_[place];
}

void PointRightPicAlphabetModule::ShowPicture(WordPicture& picture, int entry) const {
  if (WordOf(entry) != kNoWord) return picture.ShowStill(WordOf(entry));
  picture.Clear();
  picture.Picture->texture = _optionTextures[entry];
  picture.Picture->SetEnabled(true);
}

}  // namespace nimbra
