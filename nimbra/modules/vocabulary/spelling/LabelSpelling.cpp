/*
 * Shows a word's label and then has the teacher spell it, either by letters or by phonemes.
 * Spelling by letters happens here, lighting each unit while its clip plays; spelling by phonemes
 * is handed to `WordSpellingUtil` once the label is up.
 */
#include "nimbra/modules/vocabulary/spelling/LabelSpelling.h"

#include <algorithm>

#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/WordAnim.h"
#include "nimbra/modules/vocabulary/spelling/WordSpellingUtil.h"

namespace nimbra::LabelSpelling {
namespace {

Routine PopUp(Ref<WordAnim> label, float delay) {
  if (delay > 0) co_await Seconds(delay);
  label->ShowWord();
  co_await Seconds(0.5);
}

std::vector<std::string> UnitsOf(int word) {
  const std::string name = LessonContent().GetLessonWordName(word);
  if (IsPhrase(word)) return Split(name, ' ');
  std::vector<std::string> letters;
  // Split by character, not by byte, so that an accented letter stays one unit.
  for (const char32_t letter : DecodeUtf8(name)) letters.push_back(EncodeUtf8(letter));
  return letters;
}

}  // namespace

bool IsPhrase(int word) { return Contains(Trim(LessonContent().GetLessonWordName(word)), " "); }

Routine ByLetters(Ref<LessonModule> module, int word, Ref<WordAnim> label) {
  co_await PopUp(label, 0.5f);
  // Steps over the space that splitting removed: in "ice cream" the second word starts at 0 + 3 +
  // 1 = 4. Single letters have nothing between them.
  const int gap = IsPhrase(word) ? 1 : 0;
  int start = 0;
  for (const std::string& unit : UnitsOf(word)) {
    label->SetWordColor(start, CharacterCount(unit));
    start += CharacterCount(unit) + gap;
    const std::string face = LessonContent().GetAlphabetJsonUrl(word, unit);
    if (!face.empty()) {
      co_await module->SetTeacherAnimoji(face, LessonContent().GetAlphabetAudioUrl(word, unit));
    } else if (std::ranges::any_of(DecodeUtf8(unit), IsWordCharacter)) {  // a sign has no name
      PrintError("SpellAlphabet : there is no clip for \"{0}\"", unit);
    }
  }
  label->ResetWordColor();
}

Routine ByPhonemes(Ref<LessonModule> module, int word, Ref<WordAnim> label, float delay) {
  // Tested before the label pops up, so a word without phonemes leaves it as it was.
  if (!LessonContent().PhonemeExist(word)) co_return;
  co_await PopUp(label, delay);
  co_await WordSpellingUtil::SpellPhonemes(module, word, label.Get());
}

}  // namespace nimbra::LabelSpelling
