/*
 * Hides the lesson panel's backdrop while one of `Covers` fills the stage and is opaque. This is
 * decided anew in each late update, and disabling the component brings the backdrop back.
 */
#include "nimbra/lesson/parts/CoversBackdrop.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "nimbra/lesson/hud/LessonPanel.h"

namespace nimbra {

void CoversBackdrop::Describe(Fields& fields) { fields("Covers", Covers); }

void CoversBackdrop::OnLateUpdate() {
  if (!panel_) panel_ = object->FindAbove<LessonPanel>();
  if (!panel_) return;
  panel_->ShowBackdrop(
      std::ranges::none_of(Covers, [this](const Graphic* cover) { return Fills(*cover); }));
}

void CoversBackdrop::OnDisable() {
  if (panel_) panel_->ShowBackdrop(true);
}

bool CoversBackdrop::Fills(const Graphic& cover) const {
  if (!cover.IsLive() || cover.color.a < 1) return false;
  // A half faded group anywhere above makes the cover translucent as well, and then the backdrop
  // has to stay.
  for (const SceneObject* part = cover.object; part; part = part->Parent()) {
    const CanvasGroup* group = part->Get<CanvasGroup>();
    if (group && group->alpha < 1) return false;
  }

  constexpr float kSlack = 0.5f;
  const SceneObject& stage = *object->Parent();  // it stays when the whole module slides away
  const Rect area = stage.LocalRect(), own = cover.object->LocalRect();
  const Vec2 low = stage.ToLocal(cover.object->ToWorld(Vec3(own.min, 0)));
  const Vec2 size = own.Size() * Vec2(cover.object->WorldScale() / stage.WorldScale());
  // Positive where an edge of the stage is left bare: a cover that begins 0.3 inside still fills
  // it, one that begins 0.6 inside doesn't.
  const Vec2 gap = glm::max(low - area.min, area.max - low - size);
  return std::max(gap.x, gap.y) < kSlack;
}

}  // namespace nimbra
