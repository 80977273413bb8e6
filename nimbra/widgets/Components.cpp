/*
 * Enters the widget component types into the ComponentTypes that the caller passes in. A new
 * widget needs its header above and its type in one of the Add calls, which take one type or
 * several.
 */
#include "nimbra/Components.h"

#include "nimbra/widgets/ButtonProtector.h"
#include "nimbra/widgets/FillWordLayOut.h"
#include "nimbra/widgets/GridCenterLayout.h"
#include "nimbra/widgets/UICenterLayout.h"
#include "nimbra/widgets/UIEventListener.h"
#include "nimbra/widgets/UIMouseClick.h"
#include "nimbra/widgets/decorations/BotAnimationControl.h"
#include "nimbra/widgets/decorations/CircelAnimation.h"
#include "nimbra/widgets/decorations/FlashCard.h"
#include "nimbra/widgets/decorations/FollowSceneObject.h"
#include "nimbra/widgets/decorations/Gradient.h"
#include "nimbra/widgets/decorations/ImageColor.h"
#include "nimbra/widgets/decorations/LightSetting.h"
#include "nimbra/widgets/decorations/ScrollingUVs.h"
#include "nimbra/widgets/decorations/SpineClipSetter.h"
#include "nimbra/widgets/decorations/StudyProgress.h"
#include "nimbra/widgets/decorations/UIParticleSystem.h"
#include "nimbra/widgets/decorations/UVAnim.h"
#include "nimbra/widgets/decorations/WaveAnim.h"
#include "nimbra/widgets/map/EachLine.h"
#include "nimbra/widgets/map/EachProgress.h"
#include "nimbra/widgets/map/LineFollow.h"

namespace nimbra {

void AddWidgetComponents(ComponentTypes& types) {
  types.Add<FillWordLayOut>();
  types.Add<GridCenterLayout, UICenterLayout>();
  types.Add<ButtonProtector, UIEventListener, UIMouseClick>();

  // These three calls hold the types from the decorations folder; those before them come from the
  // widgets folder itself, and the last call takes the map ones. MoveToTarget cannot be named
  // here, as it lives in the unnamed namespace of UICenterLayout.cpp.
  types.Add<WaveAnim, ImageColor, CircelAnimation, UVAnim, SpineClipSetter, FollowSceneObject>();
  types.Add<Gradient, ScrollingUVs, UIParticleSystem>();
  types.Add<BotAnimationControl, FlashCard, AllStudyProgress, WordStudyProgress, LightSetting>();

  types.Add<EachProgress, EachLine, LineFollow>();
}

}  // namespace nimbra
