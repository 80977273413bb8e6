/*
 * Runs a fitting step at once and again after each change of the screen, first undoing what the
 * last run did to the listed things. Each thing's look is recorded before and after the fit, and
 * that difference is taken out of its present state. The other functions scale for wide screens
 * and tie one thing's anchors to another's.
 */
#include "nimbra/framework/FitToScreen.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {
namespace {

struct Look {
  explicit Look(const SceneObject& thing)
      : anchorMin(thing.AnchorMin()),
        anchorMax(thing.AnchorMax()),
        pivot(thing.Pivot()),
        place(thing.AnchoredPosition()),
        sizeDelta(thing.SizeDelta()),
        scale(thing.LocalScale()) {}

  Vec2 anchorMin, anchorMax, pivot, place, sizeDelta;
  Vec3 scale;
};

struct Fitted {
  Ref<SceneObject> thing;
  Look drawn, fitted;

  void TakeBack() {
    const Look now(*thing);
    thing->SetAnchors(drawn.anchorMin, drawn.anchorMax);
    thing->SetPivot(drawn.pivot);
    // Changes made since the fit are kept: drawn at 10, fitted to 30 and since moved to 35, it
    // goes back to 15.
    thing->SetSizeDelta(now.sizeDelta - fitted.sizeDelta + drawn.sizeDelta);
    thing->SetAnchoredPosition(now.place - fitted.place + drawn.place);
    // Scale is taken back as a ratio, which a fitted scale of zero does not allow.
    if (fitted.scale != Vec3(0)) thing->SetLocalScale(now.scale * drawn.scale / fitted.scale);
    drawn = Look(*thing);  // where it has moved since
  }
};

}  // namespace

void FitToScreen(const Object* owner, const Refs<SceneObject>& things,
                 const std::function<void()>& fit) {
  // Shared, because the callback outlives this call.
  const auto all = std::make_shared<std::vector<Fitted>>();
  for (SceneObject* thing : things) all->push_back({thing, Look(*thing), Look(*thing)});
  const auto fitAll = [all, fit] {
    fit();
    for (Fitted& each : *all)
      if (each.thing) each.fitted = Look(*each.thing);
  };
  fitAll();
  Stage::Current().screenResized.Add(owner, [all, fitAll] {
    for (Fitted& each : *all)
      if (each.thing) each.TakeBack();
    fitAll();
  });
}

float ScaleFromPad(float most) {
  const Vec2 screen = Stage::Current().ScreenSize();
  // A 4:3 screen gives 1, a 16:9 one 1.33 if `most` allows it.
  return screen.x > screen.y ? std::min(0.75f * screen.x / screen.y, most) : 1;
}

void GoWith(SceneObject& thing, const SceneObject& other) {
  const Vec3 place = thing.LocalPosition();
  const Vec2 span = thing.AnchorMax() - thing.AnchorMin();
  thing.SetAnchors(other.AnchorMin(), other.AnchorMin() + span);
  // Put back, so that the new anchors do not move the thing now.
  thing.SetLocalPosition(place);
}

void StandAt(SceneObject& thing, const SceneObject& place) {
  GoWith(thing, place);
  thing.SetPosition(place.Position());
}

}  // namespace nimbra
