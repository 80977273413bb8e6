/*
 * Adds the component classes of the reading modules to the given ComponentTypes in one call; a new
 * one needs its header above and a place in these lists.
 */
#include "nimbra/Components.h"

#include "nimbra/modules/reading/MusicButton.h"
#include "nimbra/modules/reading/PrevPageButton.h"
#include "nimbra/modules/reading/echo/BookSelectingItem.h"
#include "nimbra/modules/reading/echo/BookSelectingUI.h"
#include "nimbra/modules/reading/echo/ReadingPace.h"
#include "nimbra/modules/reading/listen/PointerCoordinateCover.h"

namespace nimbra {

void AddReadingComponents(ComponentTypes& types) {
  types.Add<MusicButton, PrevPageButton, PointerCoordinateCover>();
  types.Add<BookSelectingUI, BookSelectingItem, ReadingPace>();
}

}  // namespace nimbra
