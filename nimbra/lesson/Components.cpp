/*
 * Enters the lesson's component types in a `ComponentTypes` registry that the caller owns. A
 * single function does this, and it passes types as template arguments, not objects. A name that
 * isn't declared by the headers therefore stops the build, while a type that is left out of the
 * lists goes unnoticed here.
 */
#include "nimbra/Components.h"

#include "nimbra/lesson/dialogs/ContinuePanel.h"
#include "nimbra/lesson/dialogs/LearnAgainPanel.h"
#include "nimbra/lesson/dialogs/LessonEndPanel.h"
#include "nimbra/lesson/dialogs/MouthShapePanel.h"
#include "nimbra/lesson/dialogs/OfflinePanel.h"
#include "nimbra/lesson/dialogs/PausePanel.h"
#include "nimbra/lesson/dialogs/ReadAgainPanel.h"
#include "nimbra/lesson/dialogs/SpaceSceneInitPanel.h"
#include "nimbra/lesson/dialogs/StarMovePanel.h"
#include "nimbra/lesson/dialogs/UIMRecordPanel.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/hud/FlashCardOfModuleEnding.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/hud/LevelBars.h"
#include "nimbra/lesson/hud/MicrophoneSpot.h"
#include "nimbra/lesson/hud/StickerLens.h"
#include "nimbra/lesson/interrupt/InterruptManager.h"
#include "nimbra/lesson/interrupt/InterruptPanel.h"
#include "nimbra/lesson/mascot/ABAnimationPlayer.h"
#include "nimbra/lesson/mascot/DebugStateInfo.h"
#include "nimbra/lesson/mascot/LittleMonsterManager.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/lesson/show/Cast.h"
#include "nimbra/lesson/show/CoversBackdrop.h"
#include "nimbra/lesson/show/Garland.h"
#include "nimbra/lesson/show/Herald.h"
#include "nimbra/lesson/show/LearntCard.h"
#include "nimbra/lesson/show/MascotSpot.h"
#include "nimbra/lesson/show/Performer.h"
#include "nimbra/lesson/show/Places.h"
#include "nimbra/lesson/show/PlaysIn.h"

namespace nimbra {

// A new lesson component needs its header above and its name in one of these lists.
void AddLessonComponents(ComponentTypes& types) {
  types.Add<LessonStars, LessonRoom, PauseLatch, LessonManager, InterruptManager, InterruptPanel>();
  // `Recoding` has no header of its own name above; its declaration comes in through another one.
  // An include that seems to serve no name in the lists may therefore still be needed.
  types.Add<LessonPanel, LevelBars, MicrophoneSpot, Recoding, FlashCardOfModuleEnding>();
  types.Add<Cast, CoversBackdrop, Garland, Herald, LearntCard, MascotSpot, Performer, Places,
            PlaysIn>();
  types.Add<ContinuePanel, OfflinePanel, PausePanel, StarMovePanel, UIMRecordPanel>();
  types.Add<LearnAgainPanel, ReadAgainPanel, MouthShapePanel, LessonEndPanel>();
  types.Add<SpaceSceneInitPanel>();
  // `LittleMonster` likewise has no include under its own name.
  types.Add<LittleMonsterManager, LittleMonster, ABAnimationPlayer>();
  types.Add<DebugStateInfo, StickerLens>();
}

}  // namespace nimbra
