#include "nimbra/games/kit/memory/MemoryCard.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/props/Pulse.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/props/TurningCard.h"

namespace nimbra {

void MemoryCard::Describe(Fields& fields) {
  JustClickBase::Describe(fields);
  fields("Card", Card)("Picture", Picture)("FaceWord", FaceWord)("SeenBack", SeenBack);
  fields("BackWord", BackWord)("Blink", Blink)("RightEffect", RightEffect);
}

void MemoryCard::Deal(int word, bool asText) {
  Index = word;
  CanClick = HasShow = false;
  object->SetActive(true);
  Card->Lay(true);
  SeenBack->SetActive(false);
  RightEffect->SetActive(false);

  const std::string name = LessonContent().GetLessonWordName(word);
  BackWord->SetText(name);
  FaceWord->SetText(name);
  FaceWord->object->SetActive(asText);
  Picture->object->SetActive(!asText);
  if (!asText) Picture->Show(word);
}

// The two share their textures, which are most of the game's memory.
void MemoryCard::PairWith(MemoryCard& other) {
  TheOtherCard = &other;
  other.TheOtherCard = this;
  Picture->Picture->texture = other.Picture->Picture->texture;
  Picture->Animation->SetSkeleton(other.Picture->Animation->GetSkeleton());
}

void MemoryCard::Resect() {
  Index = 0;
  CanClick = true;
  HasShow = false;
  for (Text* word : Refs<Text>{FaceWord, BackWord}) word->SetText("");
  Picture->Clear();
  SeenBack->SetActive(false);
  object->SetActive(false);
}

void MemoryCard::ShowSeenBack() { SeenBack->SetActive(true); }

void MemoryCard::MarkFound() {
  if (Picture->IsAnimated()) Picture->Loop();
  ShowAnew(*RightEffect);
}

void MemoryCard::SetBlink(bool blink) {
  if (blink == Blink->Running()) return;
  if (!blink) return Blink->Stop();
  Blink->Start();
  object->MoveToLast();
}

}  // namespace nimbra
