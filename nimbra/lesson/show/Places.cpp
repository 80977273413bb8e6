/*
 * Swaps the scenery behind the modules. Expect only notes the next place; ShowNext or SlideToNext
 * then has Change build it behind the old scenery, which goes at once or slides away. Scenery that
 * was built is destroyed afterwards, but the Hills are hidden and used again.
 */
#include "nimbra/lesson/show/Places.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/screen/Screen.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/show/SlideOut.h"

namespace nimbra {

Ref<Places> Places::OfLesson() {
  const Ref<LessonPanel> panel = LessonPanel::OfLesson();
  return panel ? panel->object->FindBelow<Places>() : nullptr;
}

void Places::Describe(Fields& fields) { fields("Hills", Hills); }

void Places::ShowNext() {
  // The same place again keeps its scenery. Hills after Hills would be one object, both old and
  // new, and would end up hidden.
  if (next_ == place_) return;
  const Ref<SceneObject> last = Change();
  last == Hills ? last->SetActive(false) : last->Destroy();
}

void Places::SlideToNext() {
  if (next_ == place_) return;
  const Ref<SceneObject> last = Change();
  clearAt_ = Now().time + kSlideHides;
  SlideOut(last).Then(this,
                      [this, last] { last == Hills ? last->SetActive(false) : last->Destroy(); });
}

float Places::SecondsToSlide() const {
  // Once a slide is over clearAt_ lies in the past, and the answer stays 0.
  return static_cast<float>(std::max(clearAt_ - Now().time, 0.0));
}

void Places::SetCovered(bool covered) { object->Get<CanvasGroup>()->alpha = !covered; }

bool Places::IsCovered() const { return object->Get<CanvasGroup>()->alpha == 0; }

// Puts the new one behind the last one, and returns that.
Ref<SceneObject> Places::Change() {
  const Ref<SceneObject> last = std::exchange(present_, Build(next_));
  place_ = next_;
  present_->MoveToFirst();
  // Before the first change present_ is empty, and it is the Hills that have to go.
  return last ? last : Hills;
}

SceneObject* Places::Build(const Place& place) {
  if (place.Picture) return BuildPicture(place);
  if (!place.Scene.empty()) {
    // A scene that can't be instantiated falls through to the hills.
    if (SceneObject* built = Instantiate(place.Scene, object)) return built;
  }
  Tween::KillAll(Hills);  // they may still be leaving
  // A slide has moved them aside, so stopping it isn't enough: they must also be put back.
  Hills->SetLocalPosition(Vec3(0));
  Hills->SetActive(true);
  return Hills;
}

SceneObject* Places::BuildPicture(const Place& place) {
  SceneObject* made = SceneObject::Make("Place", object);
  Image* image = made->Add<Image>();
  image->sprite = place.Picture;
  image->raycast = false;
  // Anchors and pivot share Line, so that row stays put when the size changes. With a Line of 0.3
  // and an area 1000 high, the row at 0.3 of the picture's height lies at 300.
  made->SetAnchors({0, place.Line}, {1, place.Line});
  made->SetPivot({0.5f, place.Line});
  made->SetAnchoredPosition({0, 0});
  // A picture may reach beyond the area; one that is smaller is stretched.
  FitToScreen(made, [this, made, size = place.Picture->Size()] {
    made->SetSize(glm::max(object->Size(), size));
  });
  return made;
}

}  // namespace nimbra
