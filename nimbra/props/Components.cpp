/*
 * Enters the component types of the props in the table it is given, grouped by the game or the
 * kind of handling they belong to. It holds no state and creates no components. A new prop
 * component needs its header above and its type in one of these calls.
 */
#include "nimbra/Components.h"

#include "nimbra/props/Airfield.h"
#include "nimbra/props/DragObjectBase.h"
#include "nimbra/props/Drag_LV.h"
#include "nimbra/props/DrawingUIDeal.h"
#include "nimbra/props/DrawingUIGhost.h"
#include "nimbra/props/DriftingClouds.h"
#include "nimbra/props/DropTarget.h"
#include "nimbra/props/EndlessStrip.h"
#include "nimbra/props/GameLead.h"
#include "nimbra/props/GameObjectsLoop.h"
#include "nimbra/props/HeightWithin.h"
#include "nimbra/props/JustClickBase.h"
#include "nimbra/props/LineAnimationCurve.h"
#include "nimbra/props/MovePart_UI.h"
#include "nimbra/props/Passenger.h"
#include "nimbra/props/PointingHand.h"
#include "nimbra/props/Pulse.h"
#include "nimbra/props/ScaleToWidth.h"
#include "nimbra/props/TapFigure.h"
#include "nimbra/props/TurnPageGuildArea.h"
#include "nimbra/props/TurningCard.h"
#include "nimbra/props/UI_Layout.h"
#include "nimbra/props/beach/Beach.h"
#include "nimbra/props/jigsaw/Jigsaw.h"
#include "nimbra/props/railway/Railway.h"
#include "nimbra/props/railway/TrainCar.h"
#include "nimbra/props/track/HurdleRun.h"
#include "nimbra/props/track/Receding.h"

namespace nimbra {

void AddPropComponents(ComponentTypes& types) {
  // TouchItem has no include of its own here, as the headers of the drag items derived from it
  // bring it in.
  types.Add<TouchItem, DragObjectBase, JustClickBase, Drag_LV>();
  types.Add<DropTarget, TurningCard, TurnPageGuildArea, GameLead, PointingHand>();
  // DrawingUIBase itself isn't entered, just the two covers built on it, this one and
  // DrawingUIDeal.
  types.Add<DrawingUIGhost>();
  types.Add<MovePart_UI, UI_Layout, GameObjectsLoop, LineAnimationCurve>();
  types.Add<DrawingUIDeal>();
  types.Add<Jigsaw, JigsawPiece, JigsawSlot, JigsawImage>();
  types.Add<Beach, BeachSlot, BeachWord, Crab, Surf, SandBeachPoint_LV>();
  types.Add<DriftingClouds, EndlessStrip, Pulse, TapFigure>();
  // FreightCard comes in through the airfield's header.
  types.Add<Airfield, FreightCard>();
  types.Add<Passenger, ScaleToWidth, HeightWithin, Groves, Railway, TrainCar>();
  types.Add<HurdleRun, LaneButtons, Receding, TrackCard>();
}

}  // namespace nimbra
