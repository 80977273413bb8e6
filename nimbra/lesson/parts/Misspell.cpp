#include "nimbra/lesson/parts/Misspell.h"

#include <algorithm>
#include <cctype>
#include <vector>

#include "engine/core/Random.h"
#include "engine/io/Format.h"
#include "nimbra/Engine.h"

namespace nimbra {
namespace {

// What no child should read as a mistake, or get a letter for: rude words, insults, and names of
// groups of people, who are no mistake. Each is one letter away from what children learn first, as
// "duck", "ship" and "seven" are; some only sound or look like what they mean.
constexpr std::string_view kRudeWords =
    "anus arab ass beaner bich boner brothel cancer cawk chav chink clit cnt cok coolie coon crap "
    "crip cuck cum cuming cunny damn dik dike dlck dope drug dumb dumber dyke fack fag fanny fart "
    "feck fisting fock fok fook fuq fux gay gimp gippo gook gyp hebe heeb hell homo honkey honky "
    "hooker hoor hore horny jap jew jizz kinky klan kock koon krap kum lez lynch meth milf minger "
    "mong nig nip nookie pennis pimp pis poof poon prick pube pussy pusy queef queer quim randy "
    "rape raper raping secks shag shart shat shlt sht shyt skank slag slapper slave slut smut spic "
    "spick spik spunk suck tard teat tit tranny turd twat vag whore wigger wog wop yid";
constexpr std::string_view kRudeWithinWords =
    "bitch boob bugger cock cumm cunt dick fagg fuc fuk kike kunt niger nigg piss porn semen sex "
    "shit titt wank";

// Between spaces, and once more without the s of plurals.
std::string WordsOf(const std::string& text) {
  std::string words = " " + ToLower(text) + " ";
  std::ranges::replace_if(
      words, [](unsigned char sign) { return std::ispunct(sign); }, ' ');
  return words + Replace(words, "s ", " ");
}

}  // namespace

std::string Misspell(const std::string& word, char last) {
  const std::u32string letters = DecodeUtf8(word);
  std::vector<std::string> spellings;
  for (size_t i = 0; i < letters.size(); ++i) {
    if (letters[i] == ' ') continue;  // a gap is no letter
    for (char letter = 'a'; letter <= last; ++letter) {
      std::u32string changed = letters;
      changed[i] = letter;
      const std::string spelling = EncodeUtf8(changed);
      if (!EqualsIgnoringCase(spelling, word)) spellings.push_back(spelling);
    }
  }
  ShuffleInPlace(spellings);
  const auto fit = std::ranges::find_if(
      spellings, [&](const std::string& spelling) { return !IsRuder(spelling, word); });
  return fit == spellings.end() ? word : *fit;
}

bool IsRuder(const std::string& spelling, const std::string& word) {
  const auto adds = [made = WordsOf(spelling), given = WordsOf(word)](const std::string& rude) {
    return Contains(made, rude) && !Contains(given, rude);
  };
  return std::ranges::any_of(Split(kRudeWithinWords, ' '), adds) ||
         std::ranges::any_of(Split(kRudeWords, ' '),
                             [&](const std::string& rude) { return adds(" " + rude + " "); });
}

}  // namespace nimbra
