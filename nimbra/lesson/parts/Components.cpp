/*
 * Makes the components of the lesson's parts known to the ComponentTypes that the caller hands in,
 * fifteen of them in three calls.
 */
#include "nimbra/Components.h"

#include "nimbra/lesson/parts/BrushStrokes.h"
#include "nimbra/lesson/parts/ColouringPicture.h"
#include "nimbra/lesson/parts/Correction.h"
#include "nimbra/lesson/parts/CurtainCall.h"
#include "nimbra/lesson/parts/GivesWay.h"
#include "nimbra/lesson/parts/LivelyFriend.h"
#include "nimbra/lesson/parts/OnlyOnPhone.h"
#include "nimbra/lesson/parts/PhonicsRow.h"
#include "nimbra/lesson/parts/PhonicsText.h"
#include "nimbra/lesson/parts/TakesShare.h"
#include "nimbra/lesson/parts/TouchSparkle.h"
#include "nimbra/lesson/parts/WordAnim.h"
#include "nimbra/lesson/parts/WordCardItem.h"
#include "nimbra/lesson/parts/WordPicture.h"

namespace nimbra {

void AddLessonPartComponents(ComponentTypes& types) {
  // Add takes the classes themselves as template arguments, so a new part needs both its header
  // above and its name in one of these lists.
  types.Add<CurtainCall, GivesWay, LivelyFriend, OnlyOnPhone, TakesShare>();
  types.Add<TouchSparkle, WordPicture, WordAnim, WordCardItem, WordCardItemAutoScale>();
  types.Add<BrushStrokes, ColouringPicture, Correction, PhonicsRow, PhonicsText>();
}

}  // namespace nimbra
