/*
 * Turns a word's letter groups into a phoneme string for the recorder, coloured text for a label,
 * or a spoken spelling. All three walk the groups in order, and rely on these to carry the letters
 * as well as the phonemes. SpellPhonemes also keeps a character position, by which it lights the
 * letters and notices the end of each word in a phrase.
 */
#include "nimbra/modules/vocabulary/spelling/WordSpellingUtil.h"

#include "nimbra/framework/Progress.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/content/WordPhoneme.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/ISpellAlphabet.h"

namespace nimbra::WordSpellingUtil {
namespace {

constexpr float kAfterClip = 0.2f;
constexpr float kSilentPhoneme = 0.4f;

std::vector<WordPhoneme> GroupsOf(int word) {
  return PhonemesUtil::ConvertJsonToPhoneme(LessonContent().GetPhonemesJsonData(word));
}

// The clip is started by the call itself; the wait returned covers its length and a short gap, so
// a clip of 0.5 seconds takes 0.7.
Wait Say(LessonModule& module, const std::string& face, const std::string& voice) {
  return Seconds(module.SetTeacherAnimoji(face, voice).seconds + kAfterClip);
}

Wait SayPhoneme(LessonModule& module, const std::string& phoneme) {
  const std::string face = LessonContent().GetPhonemesFaceTrackingUrl(phoneme);
  // A phoneme without a clip still takes time, so its letters stay lit for a moment.
  if (face.empty()) return Seconds(kSilentPhoneme);
  return Say(module, face, LessonContent().GetPhonemesAudioUrl(phoneme));
}

// None for a single word.
std::vector<std::string> WordsOfPhrase(int word) {
  std::vector<std::string> parts = Split(Trim(LessonContent().GetLessonWordName(word)), ' ');
  for (const std::string& part : parts)
    PrintProgress(Severity::Warning, "{0} - {1}", part, CharacterCount(part));
  // An empty list makes SpellPhonemes skip the step that says whole words, as a single word would
  // only be said again.
  if (parts.size() == 1) parts.clear();
  return parts;
}

}  // namespace

bool IsLetter(std::string_view text) {
  return std::ranges::any_of(DecodeUtf8(text), engine::IsLetter);
}

std::string GetPhonemesString(int wordIndex) {
  const std::vector<WordPhoneme> groups = GroupsOf(wordIndex);
  std::string text;
  for (size_t i = 0; i < groups.size(); ++i) {
    // A group without letters, such as a space, adds no phonemes; the group before it has already
    // put the comma there. Between two groups with letters stands a space.
    if (!IsLetter(groups[i].Alphabets)) continue;
    text += Join(groups[i].PhonemesList, " ");
    if (i + 1 < groups.size()) text += IsLetter(groups[i + 1].Alphabets) ? ' ' : ',';
  }
  return text;
}

std::string HighlightPhoneme(int wordIndex, const RepeatPhoneme& repeat) {
  if (!LessonContent().PhonemeExist(wordIndex)) return LessonContent().GetLessonWordName(wordIndex);

  std::string text;
  int occurrence = 0;
  for (const WordPhoneme& group : GroupsOf(wordIndex)) {
    bool marked = false;
    for (const std::string& phoneme : group.PhonemesList) {
      if (!EqualsIgnoringCase(Trim(phoneme), Trim(repeat.Phoneme))) continue;
      // Counts each occurrence, marked or not. With Index 1 and three occurrences, the first stays
      // light and the other two turn dark. A group is dark as soon as one of its phonemes is.
      if (occurrence++ >= repeat.Index) marked = true;
    }
    text += Format("<color=#{0}>{1}</color>", marked ? "000000ff" : "d8d8d8ff", group.Alphabets);
  }
  return text;
}

Routine SpellPhonemes(Ref<LessonModule> module, int wordIndex, Ref<ISpellAlphabet> label,
                      Callback<> onSpelled) {
  // Leaves before the rule for absence is touched; `onSpelled` is called on this path too.
  if (!LessonContent().PhonemeExist(wordIndex)) co_return onSpelled();

  module->IfAway({.goesOn = true});
  const std::vector<std::string> phrase = WordsOfPhrase(wordIndex);
  auto part = phrase.begin();
  int partStart = 0;
  int spelled = 0;  // characters
  for (const WordPhoneme& group : GroupsOf(wordIndex)) {
    label->SetWordColor(spelled, CharacterCount(group.Alphabets));
    spelled += CharacterCount(group.Alphabets);
    for (const std::string& phoneme : group.PhonemesList) co_await SayPhoneme(*module, phoneme);

    // In "ice cream", `spelled` is 3 after the first word, and 3 - 0 reaches its length. The next
    // part starts at 0 + 3 + 1 = 4, so the space group gives 4 - 4 = 0 and is passed, and the
    // second word is complete at 9 - 4 = 5. This needs groups that include the space, and just one
    // space between words.
    if (part == phrase.end() || spelled - partStart < CharacterCount(*part)) continue;
    PrintProgress(Severity::Warning, "{0} - {1} - {2}", spelled, partStart, *part);
    // Lights the whole word again, since by now only its last group is lit.
    label->SetWordColor(partStart, CharacterCount(*part));
    co_await Say(*module, LessonContent().GetAlphabetJsonUrl(wordIndex, *part),
                 LessonContent().GetAlphabetAudioUrl(wordIndex, *part));
    partStart += CharacterCount(*part++) + 1;
  }
  label->ResetWordColor();
  module->IfAway({});
  onSpelled();
}

}  // namespace nimbra::WordSpellingUtil
