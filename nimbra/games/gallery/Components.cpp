#include "nimbra/Components.h"

#include "nimbra/games/gallery/GalleryFrame.h"
#include "nimbra/games/gallery/GalleryRooms.h"

namespace nimbra {

void AddGalleryComponents(ComponentTypes& types) {
  types.Add<GalleryFrame>();
  types.Add<GalleryRooms>();
}

}  // namespace nimbra
