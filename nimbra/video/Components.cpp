/*
 * Registers the component types of the video screens with the registry it is given, from the
 * player's bar to the separate kinds of question. `Add` takes the types as template arguments, so
 * each has to be declared by a header included above.
 */
#include "nimbra/Components.h"

#include "engine/screen/ComponentTypes.h"
#include "nimbra/video/controls/VideoInteractionPoint.h"
#include "nimbra/video/controls/VideoPlayerPanel.h"
#include "nimbra/video/controls/VideoSlider.h"
#include "nimbra/video/course/VideoCourse.h"
#include "nimbra/video/modules/VideoClassModuleManager.h"
#include "nimbra/video/newer/FinishUIManager.h"
#include "nimbra/video/newer/NewVideoClassManager.h"
#include "nimbra/video/older/MatchingInteraction.h"
#include "nimbra/video/older/QuestionInteraction.h"
#include "nimbra/video/older/ReadInteraction.h"
#include "nimbra/video/older/RightOrWrongInteraction.h"
#include "nimbra/video/older/SpellInteraction.h"
#include "nimbra/video/older/VideoClassManager.h"
#include "nimbra/video/older/YesOrNoInteraction.h"
#include "nimbra/video/overlay/NewQuestionInteraction.h"
#include "nimbra/video/overlay/NewReadInteraction.h"
#include "nimbra/video/overlay/NewTouchInteraction.h"
#include "nimbra/video/overlay/VideoMatchDragInteraction.h"
#include "nimbra/video/overlay/VideoMultiClickInteraction.h"
#include "nimbra/video/player/FilmFrame.h"
#include "nimbra/video/player/VideoStars.h"

namespace nimbra {

void AddVideoComponents(ComponentTypes& types) {
  types.Add<VideoPlayerPanel, VideoSlider, VideoInteractionPoint, VideoStars, FilmFrame>();
  types.Add<VideoCourse, NewVideoClassManager, VideoClassModuleManager, VideoClassManager>();
  types.Add<FinishUIManager, NewQuestionInteraction, NewReadInteraction, NewTouchInteraction>();
  // `OptionIntercationObject` has no header of its own name in the list above, nor have
  // `ExerciseCard` and `ReadSentenceInteraction` below. They arrive through the other includes, so
  // removing one of those can take away more than the type it is named after.
  types.Add<VideoMultiClickInteraction, VideoMatchDragInteraction, OptionIntercationObject>();
  types.Add<SpellInteraction, MatchingInteraction, ExerciseCard, QuestionInteraction>();
  types.Add<ReadInteraction, ReadSentenceInteraction>();
  types.Add<RightOrWrongInteraction, YesOrNoInteraction>();
}

}  // namespace nimbra
