// A word's label pops up, and the teacher spells the word on it. Her clips are turns of `module`.
#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

class LessonModule;
class WordAnim;

namespace LabelSpelling {

bool IsPhrase(int word);

// A phrase word by word. A letter without a clip is passed over.
Routine ByLetters(Ref<LessonModule> module, int word, Ref<WordAnim> label);

// Over at once for a word without phonemes. See `WordSpellingUtil::SpellPhonemes`.
Routine ByPhonemes(Ref<LessonModule> module, int word, Ref<WordAnim> label, float delay = 0.5f);

}  // namespace LabelSpelling
}  // namespace nimbra
