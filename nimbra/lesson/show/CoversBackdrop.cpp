/*
 * Tells the lesson's places in every late update whether one of the listed pictures hides the
 * backdrop completely, and takes that back when disabled. Fills decides it for a single picture;
 * two that cover the area only together don't count.
 */
#include "nimbra/lesson/show/CoversBackdrop.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/GoesOn.h"
#include "nimbra/lesson/show/Places.h"

namespace nimbra {

void CoversBackdrop::Describe(Fields& fields) { fields("Covers", Covers); }

void CoversBackdrop::OnLateUpdate() {
  if (!places_) places_ = Places::OfLesson();
  if (!places_) return;
  places_->SetCovered(
      std::ranges::any_of(Covers, [this](const Graphic* cover) { return Fills(*cover); }));
}

void CoversBackdrop::OnDisable() {
  if (places_) places_->SetCovered(false);
}

bool CoversBackdrop::Fills(const Graphic& cover) const {
  if (!cover.IsLive() || cover.color.a < 1) return false;
  for (const SceneObject* part = cover.object; part; part = part->Parent()) {
    const CanvasGroup* group = part->Get<CanvasGroup>();
    // A group further up can fade the picture while its own colour stays opaque.
    if (group && group->alpha < 1) return false;
  }

  constexpr float kSlack = 0.5f;
  const SceneObject& stage = *object->Parent();  // it stays when the whole module slides away
  const GoesOn* further = cover.object->Get<GoesOn>();
  const Rect area = stage.LocalRect(), own = further ? further->Reach() : cover.object->LocalRect();
  const Vec2 low = stage.ToLocal(cover.object->ToWorld(Vec3(own.min, 0)));
  const Vec2 size = own.Size() * Vec2(cover.object->WorldScale() / stage.WorldScale());
  // Positive where an edge of the area is bare. Over -640 to 640, a picture from -650 to 750 gives
  // -10 and covers it; from -600 to 800 it gives 40 and doesn't.
  const Vec2 gap = glm::max(low - area.min, area.max - low - size);
  return std::max(gap.x, gap.y) < kSlack;
}

}  // namespace nimbra
