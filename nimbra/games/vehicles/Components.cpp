/*
 * Registers the component types of the vehicle games in one call; a new one needs its header and
 * its name added here.
 */
#include "nimbra/Components.h"

#include "nimbra/games/vehicles/CargoCard.h"
#include "nimbra/games/vehicles/CargoMonster.h"
#include "nimbra/games/vehicles/Dolphin.h"
#include "nimbra/games/vehicles/Sea.h"
#include "nimbra/games/vehicles/ShipitItem.h"
#include "nimbra/games/vehicles/Train_UI_LayOut.h"

namespace nimbra {

void AddVehicleComponents(ComponentTypes& types) {
  types.Add<CargoCard, CargoMonster, Dolphin, Sea, ShipitItem, Train_UI_LayOut>();
}

}  // namespace nimbra
