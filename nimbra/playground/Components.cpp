#include "nimbra/Components.h"

#include "nimbra/playground/games/drum/DrumCardItem.h"
#include "nimbra/playground/games/drum/DrumItem.h"
#include "nimbra/playground/games/ghost/GhostItem.h"
#include "nimbra/playground/games/laundry/ClothesItem.h"
#include "nimbra/playground/games/laundry/Drying.h"
#include "nimbra/playground/games/laundry/WashClothesPointAndScale.h"
#include "nimbra/playground/games/laundry/WashMachine.h"
#include "nimbra/playground/lobby/CarouselBase.h"
#include "nimbra/playground/lobby/UIPlayGroundPausePanel.h"

namespace nimbra {

void AddPlaygroundComponents(ComponentTypes& types) {
  types.Add<CarouselBase, UIPlayGroundPausePanel>();
  types.Add<DrumCardItem, DrumItem, GhostItem>();
  types.Add<ClothesItem, WashMachine, Drying, WashClothesPointAndScale>();
}

}  // namespace nimbra
