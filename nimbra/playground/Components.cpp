/*
 * Enters the playground's component types in the ComponentTypes it is given, in groups that
 * roughly follow the folders of the headers above. The types are template arguments, so each has
 * to be declared by one of these includes. A new component therefore needs both its header here
 * and an entry in one of the lists.
 */
#include "nimbra/Components.h"

#include "nimbra/playground/games/beach/FillLayOut.h"
#include "nimbra/playground/games/beach/SandBeach_Rubbish.h"
#include "nimbra/playground/games/drum/DrumCardItem.h"
#include "nimbra/playground/games/drum/DrumItem.h"
#include "nimbra/playground/games/ghost/GhostItem.h"
#include "nimbra/playground/games/laundry/ClothesItem.h"
#include "nimbra/playground/games/laundry/Drying.h"
#include "nimbra/playground/games/laundry/WashClothesPointAndScale.h"
#include "nimbra/playground/games/laundry/WashMachine.h"
#include "nimbra/playground/home/CandyDrag.h"
#include "nimbra/playground/home/CandyManager.h"
#include "nimbra/playground/home/CandyPanel.h"
#include "nimbra/playground/home/ClassPanel.h"
#include "nimbra/playground/home/HomeClock.h"
#include "nimbra/playground/home/HomeZibbo.h"
#include "nimbra/playground/home/ZibboHomeHUD.h"
#include "nimbra/playground/home/ZibboHomeManager.h"
#include "nimbra/playground/home/ZibboInfoPanel.h"
#include "nimbra/playground/lobby/CarouselBase.h"
#include "nimbra/playground/lobby/UIPlayGroundPausePanel.h"
#include "nimbra/playground/names/ChoicePancels.h"
#include "nimbra/playground/names/DownLoading.h"
#include "nimbra/playground/names/LoadingPancelData.h"
#include "nimbra/playground/names/PhotoPancel.h"
#include "nimbra/playground/names/SelectNamePancel.h"
#include "nimbra/playground/names/WelcomePancel.h"
#include "nimbra/playground/wardrobe/SkinPreview.h"

namespace nimbra {

void AddPlaygroundComponents(ComponentTypes& types) {
  types.Add<CarouselBase, UIPlayGroundPausePanel, SkinPreview>();
  types.Add<ZibboHomeManager, HomeZibbo, ZibboHomeHUD, ZibboInfoPanel, HomeClock, ClassPanel>();
  types.Add<CandyDrag, CandyManager, CandyPanel>();
  // SexPancel, CharacterPancel and HopeNamePancel come without a header of their own name, so
  // removing an include that looks unused can break this line.
  types.Add<LoadingPancelData, PhotoPancel, SexPancel, CharacterPancel, HopeNamePancel>();
  // The same holds for SelectItem.
  types.Add<SelectNamePancel, SelectItem, WelcomePancel, DownLoading>();
  types.Add<FillLayOut, SandBeach_Rubbish>();
  // The drum and ghost games share a line, while the beach and laundry games have one each.
  types.Add<DrumCardItem, DrumItem, GhostItem>();
  types.Add<ClothesItem, WashMachine, Drying, WashClothesPointAndScale>();
}

}  // namespace nimbra
