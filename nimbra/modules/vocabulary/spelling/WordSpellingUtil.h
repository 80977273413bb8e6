// Works with the letter groups of a lesson's word, and the phonemes that each is spoken with.
#pragma once

#include <string>
#include <string_view>

#include "nimbra/Engine.h"
#include "nimbra/modules/vocabulary/spelling/RepeatPhoneme.h"

namespace nimbra {

class ISpellAlphabet;
class LessonModule;

namespace WordSpellingUtil {

bool IsLetter(std::string_view text);  // at least one of its characters

// As the recorder takes it: "ice cream" is "AY S,K R IY M".
std::string GetPhonemesString(int wordIndex);

// The word as rich text: dark where that occurrence of the phoneme and all later ones are spoken,
// light grey elsewhere.
std::string HighlightPhoneme(int wordIndex, const RepeatPhoneme& repeat);

// The teacher says the word sound by sound, and each word of a phrase after its sounds, while the
// label lights their letters. These are turns of `module`, which doesn't stop between them for a
// child who has gone away. Afterwards it has no rule for that; see `IfAway`.
Routine SpellPhonemes(Ref<LessonModule> module, int wordIndex, Ref<ISpellAlphabet> label,
                      Callback<> onSpelled = {});

}  // namespace WordSpellingUtil
}  // namespace nimbra
