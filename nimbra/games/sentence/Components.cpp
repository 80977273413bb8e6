/*
 * Adds the sentence games' component types to the list it is given; a new one of this folder
 * belongs in the same call.
 */
#include "nimbra/Components.h"

#include "nimbra/games/sentence/AnimalDeeal.h"
#include "nimbra/games/sentence/AroundWord.h"
#include "nimbra/games/sentence/CreatWord.h"
#include "nimbra/games/sentence/DragWord.h"
#include "nimbra/games/sentence/FillWord.h"
#include "nimbra/games/sentence/WordDeal.h"

namespace nimbra {

void AddSentenceComponents(ComponentTypes& types) {
  types.Add<FillWord, AnimalDeeal, AroundWord, CreatWord, DragWord, WordDeal>();
}

}  // namespace nimbra
