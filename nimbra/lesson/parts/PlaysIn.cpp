#include "nimbra/lesson/parts/PlaysIn.h"

#include "engine/core/Fields.h"
#include "engine/draw/Sprite.h"
#include "nimbra/lesson/hud/LessonPanel.h"

namespace nimbra {

void PlaysIn::Describe(Fields& fields) { fields("Place", Place)("Line", Line); }

void PlaysIn::OnEnable() {
  panel_ = object->FindAbove<LessonPanel>();
  if (panel_) panel_->ShowPlace(Place, Line);
}

void PlaysIn::OnDisable() {
  if (panel_) panel_->ShowPlace(nullptr);
}

}  // namespace nimbra
