/*
 * Adds the letter games' five component types to the registry it is handed; a further component of
 * theirs joins the same list.
 */
#include "nimbra/Components.h"

#include "nimbra/games/letters/Butterfly.h"
#include "nimbra/games/letters/LetterPlace.h"
#include "nimbra/games/letters/LetterTile.h"
#include "nimbra/games/letters/LongBrush.h"
#include "nimbra/games/letters/PhonicsDragItem.h"

namespace nimbra {

void AddLetterGameComponents(ComponentTypes& types) {
  types.Add<Butterfly, LetterPlace, LetterTile, LongBrush, PhonicsDragItem>();
}

}  // namespace nimbra
