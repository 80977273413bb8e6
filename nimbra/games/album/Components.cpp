/*
 * Hands three component types, the book among them, to the given registry at once.
 */
#include "nimbra/Components.h"

#include "nimbra/games/album/AutoFlip.h"
#include "nimbra/games/album/BookPro.h"
#include "nimbra/games/album/PageContent.h"

namespace nimbra {

void AddAlbumComponents(ComponentTypes& types) { types.Add<BookPro, AutoFlip, PageContent>(); }

}  // namespace nimbra
