/*
 * Once created, the object is handed to the lesson's panel, which places it by the two shares;
 * without a panel it keeps its own layout.
 */
#include "nimbra/lesson/parts/TakesShare.h"

#include "engine/core/Fields.h"
#include "nimbra/lesson/hud/LessonPanel.h"

namespace nimbra {

void TakesShare::Describe(Fields& fields) {
  fields("Width", Width)("Height", Height)("OffsetRight", OffsetRight);
}

void TakesShare::OnCreate() {
  const Ref<LessonPanel> screen = LessonPanel::OfLesson();
  if (!screen) return;
  if (OffsetRight) return screen->SetPageLocalPos(object, Width, Height, true, false);
  screen->SetPageLocalPos(object, Width, Height);
}

}  // namespace nimbra
