#include "nimbra/Components.h"

#include "nimbra/games/gallery/GalleryFrame.h"

namespace nimbra {

void AddGalleryComponents(ComponentTypes& types) { types.Add<GalleryFrame>(); }

}  // namespace nimbra
