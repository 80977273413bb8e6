#include "nimbra/games/gallery/GalleryRooms.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "nimbra/props/EndlessStrip.h"

namespace nimbra {
namespace {

constexpr int kPieces = 3;  // as wide as what is seen on a phone

}  // namespace

void GalleryRooms::Describe(Fields& fields) { fields("Colors", Colors); }

void GalleryRooms::OnCreate() {
  for (SceneObject* piece : object->Children()) Furnish(piece);
  object->Get<EndlessStrip>()->Wrapped.Add(this, [this](SceneObject* piece) { Furnish(piece); });
}

// The last one lies above its neighbour, onto which its pillar reaches.
void GalleryRooms::Furnish(SceneObject* piece) {
  const int place = furnished_++ + kPieces - 1;
  if (!Colors.empty())
    piece->Find("Paper")->Get<Image>()->color = Colors[place / kPieces % Colors.size()];
  piece->Find("Pillar")->SetActive(place % kPieces == 0);
  piece->MoveToLast();
}

}  // namespace nimbra
