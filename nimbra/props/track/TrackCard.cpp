/*
 * Fills, colours and marks one card. Word, Picture and Plate may be missing from a screen, so each
 * use tests them first.
 */
#include "nimbra/props/track/TrackCard.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/ui/Text.h"

namespace nimbra {

void TrackCard::Describe(Fields& fields) {
  JustClickBase::Describe(fields);
  fields("Word", Optional(Word))("Picture", Optional(Picture))("Plate", Optional(Plate))(
      "Yes", Yes)("No", No);
}

void TrackCard::Show(const std::string& word, std::shared_ptr<Texture> picture) {
  if (Word) Word->SetText(word);
  if (!Picture) return;
  // Without a picture the image is hidden, so that it doesn't go on showing the last one. The test
  // has to come before the move empties `picture`.
  Picture->object->SetActive(picture != nullptr);
  Picture->texture = std::move(picture);
}

void TrackCard::Mark(bool right) {
  Yes->SetActive(right);
  No->SetActive(!right);
}

void TrackCard::Unmark() {
  Yes->SetActive(false);
  No->SetActive(false);
}

void TrackCard::Dye(Color plate, Color word) {
  if (Plate) Plate->color = plate;
  if (Word) Word->color = word;
}

void TrackCard::Tint(Color color) {
  if (Plate) Plate->color = color;
  if (!Picture) return;
  for (Graphic* part : Picture->object->FindAllBelow<Graphic>()) part->color = color;
}

}  // namespace nimbra
