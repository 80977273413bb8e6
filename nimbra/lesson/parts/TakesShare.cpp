#include "nimbra/lesson/parts/TakesShare.h"

#include "engine/core/Fields.h"
#include "nimbra/lesson/LessonManager.h"

namespace nimbra {

void TakesShare::Describe(Fields& fields) {
  fields("Width", Width)("Height", Height)("OffsetRight", OffsetRight);
}

void TakesShare::OnCreate() {
  if (!LessonManager::IsCreated()) return;
  LessonManager& lesson = LessonManager::S();
  if (OffsetRight) return lesson.SetPageLocalPos(object, Width, Height, true, false);
  lesson.SetPageLocalPos(object, Width, Height);
}

}  // namespace nimbra
