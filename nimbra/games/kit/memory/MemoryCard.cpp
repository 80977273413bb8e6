/*
 * Dresses one card of a memory game for a word and changes its look as the game goes on. Deal
 * fills the card and chooses a word or a picture for its face; that choice, kept as the active
 * state of FaceWord, later decides whether MarkFound puts the meaning in place of the name.
 * PairWith has to link two cards before a word card is marked as found, since ShowMeaning looks at
 * the partner.
 */
#include "nimbra/games/kit/memory/MemoryCard.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/props/Pulse.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/props/TurningCard.h"

namespace nimbra {
namespace {

// They are most of the game's memory.
void ShareTextures(const WordPicture& from, WordPicture& to) {
  to.Picture->texture = from.Picture->texture;
  to.Animation->SetSkeleton(from.Animation->GetSkeleton());
}

}  // namespace

void MemoryCard::Describe(Fields& fields) {
  JustClickBase::Describe(fields);
  fields("Card", Card)("Picture", Picture)("FaceWord", FaceWord)("SeenBack", SeenBack);
  fields("BackWord", BackWord)("Blink", Blink)("RightEffect", RightEffect);
  fields("Meaning", Meaning)("MeaningWord", MeaningWord);
}

// Kept because SetWordSize overwrites the size; Deal puts it back, so a small size chosen for one
// word does not carry over to the next.
void MemoryCard::OnCreate() { fullWordSize_ = FaceWord->FontSize(); }

void MemoryCard::Deal(int word, bool asText) {
  Index = word;
  CanClick = HasShow = false;
  object->SetActive(true);
  Card->Lay(true);
  SeenBack->SetActive(false);
  RightEffect->SetActive(false);
  Meaning->Clear();
  Meaning->object->Parent()->SetActive(false);

  const std::string name = LessonContent().GetLessonWordName(word);
  for (Text* text : Refs<Text>{BackWord, FaceWord, MeaningWord}) text->SetText(name);
  FaceWord->SetFontSize(fullWordSize_);
  FaceWord->object->SetActive(asText);
  Picture->object->SetActive(!asText);
  if (!asText) Picture->Show(word);
}

float MemoryCard::WordSize() const { return FaceWord->ShownFontSize(); }

void MemoryCard::SetWordSize(float size) { FaceWord->SetFontSize(size); }

void MemoryCard::PairWith(MemoryCard& other) {
  TheOtherCard = &other;
  other.TheOtherCard = this;
}

void MemoryCard::ShareTexturesOf(const MemoryCard& other) {
  ShareTextures(*other.Picture, *Picture);
}

void MemoryCard::Resect() {
  Index = 0;
  CanClick = true;
  HasShow = false;
  for (Text* word : Refs<Text>{FaceWord, BackWord, MeaningWord}) word->SetText("");
  Picture->Clear();
  SeenBack->SetActive(false);
  object->SetActive(false);
}

void MemoryCard::ShowSeenBack() { SeenBack->SetActive(true); }

void MemoryCard::MarkFound() {
  if (FaceWord->object->IsActive()) ShowMeaning();
  for (WordPicture* picture : Refs<WordPicture>{Picture, Meaning})
    if (picture->IsAnimated()) picture->Loop();
  ShowAnew(*RightEffect);
}

void MemoryCard::ShowMeaning() {
  Meaning->Show(Index);
  // Without a texture the name stays on the face.
  if (!Meaning->Picture->texture) return;
  // The partner that was marked first already shows this word, so the second card takes over its
  // texture and skeleton. The test keeps it from copying the meaning of another word.
  if (TheOtherCard->Meaning->Word() == Index) ShareTextures(*TheOtherCard->Meaning, *Meaning);
  FaceWord->object->SetActive(false);
  Meaning->object->Parent()->SetActive(true);
  Tween::Scale(Meaning->object, 0.4f, 0.4f).From().With(Ease::OutBack);
}

void MemoryCard::SetBlink(bool blink) {
  // A repeated call with the same state changes nothing, so a running blink does not start again.
  if (blink == Blink->Running()) return;
  if (!blink) return Blink->Stop();
  Blink->Start();
  object->MoveToLast();
}

}  // namespace nimbra
