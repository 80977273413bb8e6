/*
 * Shows a word as a row of letter slots, opens some of them and deals their letters as cards. Init
 * builds the row with LayOutWord, picks the gaps with MissingLetters and deals a card for each;
 * the base then runs the dragging and calls Tried, Done or TimeUp. A slot's index is the position
 * of its character in the word, counted in characters and not in bytes, and a space has its slot
 * too, so the positions that a point names can be used directly.
 */
#include "nimbra/video/older/SpellInteraction.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/io/Format.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

// Read at the number of cards less one: two cards lie 400 apart, six lie 200 apart. Its length
// also sets the most cards that are dealt, so a new entry here allows one more.
constexpr float kCardSpacing[] = {0, 400, 300, 250, 200, 200};  // by their number
constexpr size_t kMostCards = std::size(kCardSpacing);
constexpr int kUnnamedLetters = 2;
constexpr float kSlotSpacing = 170;
constexpr Color kLetterGrey{50 / 255.0f, 50 / 255.0f, 50 / 255.0f, 1};

}  // namespace

void SpellInteraction::Describe(Fields& fields) {
  CardsInteraction::Describe(fields);
  fields("WordImage", WordImage)("CardContent", CardContent)("SpellCardContent", SpellCardContent);
}

bool SpellInteraction::Init() {
  ClearTable();
  CardContent->DestroyChildren();
  SpellCardContent->DestroyChildren();
  // TimeUp hides the cards' parent, so it has to be shown again for the next word.
  SpellCardContent->SetActive(true);
  if (Words().empty()) return false;
  ShowPicture(WordImage, Words()[0]);
  LayOutWord();

  std::vector<int> missing = MissingLetters();
  // Otherwise the cards would lie in the order in which the point names them, which can give the
  // spelling away.
  ShuffleInPlace(missing);
  for (size_t place = 0; place < missing.size(); ++place) {
    const auto card = Instantiate("VideoClass/Older/LetterCard", SpellCardContent);
    card->SetLocalPosition(
        {FromMiddle(place, missing.size()) * kCardSpacing[missing.size() - 1], 0, 0});
    Deal(*card->Get<ExerciseCard>(), slots_[missing[place]].text);
    Open(slots_[missing[place]], true);
  }
  return !missing.empty();  // a word without a letter can't be spelt
}

void SpellInteraction::LayOutWord() {
  const std::u32string letters = DecodeUtf8(Words()[0]);
  // Only shrinks: at a width of 1020, six letters need 6 * 170 = 1020 and keep scale 1, while
  // twelve get 0.5.
  CardContent->SetLocalScale(
      std::min(1.0f, CardContent->Size().x / (letters.size() * kSlotSpacing)));
  for (size_t index = 0; index < letters.size(); ++index) {
    const auto slot = Instantiate("VideoClass/Older/LetterSlot", CardContent);
    slot->SetLocalPosition({FromMiddle(index, letters.size()) * kSlotSpacing, 0, 0});
    slot->FindBelow<Text>()->SetText(EncodeUtf8(letters[index]));
    // Being inactive is what marks a space for MissingLetters.
    slot->SetActive(letters[index] != ' ');
    Open(slots_.emplace_back(Slot{slot, EncodeUtf8(letters[index])}), false);
  }
}

// Those that the point names, each once; if it names none of the word's, two by chance. The gap
// between two words is no letter.
std::vector<int> SpellInteraction::MissingLetters() const {
  std::vector<int> missing;
  for (const int index : interactionInfo->SpellLettersIndex) {
    // The range is checked before the slot is touched. For "ice cream", the positions 0, 3, 0 and
    // 12 leave only 0: 3 is the space, the second 0 a repeat, and 12 lies past the nine
    // characters.
    const bool isThere =
        index >= 0 && index < std::ssize(slots_) && slots_[index].object->IsActive();
    const bool isNew = isThere && !std::ranges::count(missing, index);
    if (isNew && missing.size() < kMostCards) missing.push_back(index);
  }
  if (!missing.empty()) return missing;

  std::vector<int> letters = Indexes(slots_.size());
  // Stricter than the check of named positions: visible characters that aren't word characters are
  // left out as well.
  std::erase_if(letters,
                [this](int index) { return !IsWordCharacter(DecodeUtf8(slots_[index].text)[0]); });
  return DrawDistinct(letters, kUnnamedLetters);
}

// An open slot shows its letter faintly.
void SpellInteraction::Open(Slot& slot, bool open) {
  slot.isOpen = open;
  slot.object->Get<Image>()->SetAlpha(open ? 0.2f : 1);
  slot.object->FindBelow<Text>()->color = open ? Color{1, 1, 1, 0.3f} : kLetterGrey;
}

Routine SpellInteraction::HintFinish() {
  StartRoutine(PlayWordAudio(Words()[0]));
  // Up to three cards get 10 seconds, four to six get 15.
  return PlayFor(SpellCardContent->ChildCount() < 4 ? 10 : 15);
}

void SpellInteraction::Tried(const ExerciseCard& card, const Slot& slot) {
  UserDataManager::S().SendSpellSubject(card.Written(), slot.text, card.StartTime);
}

void SpellInteraction::Done() {
  UserDataManager::S().SendSpellResult(Words()[0], Words()[0], StartTime);
  Celebrate(3);
  StartRoutine(PlayWordAudio(Words()[0]));
}

void SpellInteraction::TimeUp() {
  // Gives all letters their full look back. PlaceFor passes over closed slots, so a card released
  // after this can't land any more.
  for (Slot& slot : slots_) Open(slot, false);
  ShowSoftly(*SpellCardContent, false);  // the word is complete without them
  UserDataManager::S().SendSpellResult("", Words()[0], StartTime);
  UserDataManager::S().SendSpellSubject("TimeOut", "", StartTime);
  GiveUp();
  StartRoutine(PlayWordAudio(Words()[0]));
}

}  // namespace nimbra
