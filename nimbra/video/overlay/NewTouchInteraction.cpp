/*
 * Waits for a touch near a given place in the film. Init converts that place to the canvas once,
 * and OnPointerDown measures each touch against the result. Spot is laid over the same place.
 */
#include "nimbra/video/overlay/NewTouchInteraction.h"

#include "engine/core/Fields.h"
#include "engine/media/VideoPlayer.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {

void NewTouchInteraction::Describe(Fields& fields) {
  NewVideoInteractionBase::Describe(fields);
  fields("Spot", Spot);
}

void NewTouchInteraction::Init() {
  touched_ = false;
  const glm::ivec2 picture = video->ClassVideoPlayer->Size();
  Print(
      "=================  videoWidth:{0} videoHeight:{1} canvasWidth:{2} canvasHeight:{3} radius: "
      "{4} "
      "info.InteractionTouchPos.x:{5} info.InteractionTouchPos.y:{6}",
      picture.x, picture.y, object->Size().x, object->Size().y, interactionInfo->InteractionRadius,
      interactionInfo->InteractionTouchPos.x, interactionInfo->InteractionTouchPos.y);
  // Only the place is converted, from the video's pixels; the radius is in canvas units already.
  intercationPos = OnCanvas(interactionInfo->InteractionTouchPos);
  Spot->SetAnchoredPosition(intercationPos);
  // The radius is half a side: 80 makes a square of 160 by 160.
  Spot->SetSize(Vec2(2 * interactionInfo->InteractionRadius));
  Print("intercationPos: ({0}, {1})   radius: {2}", intercationPos.x, intercationPos.y,
        interactionInfo->InteractionRadius);
}

// Also in the moment that it lingers after its end, but one finger is enough.
void NewTouchInteraction::OnPointerDown(PointerEvent& event) {
  const std::optional<Vec2> point = event.LocalPoint(*object);
  if (!point) return;
  Print("TouchPos = ({0}, {1})", point->x, point->y);
  if (!IsInSquare(*point, intercationPos, interactionInfo->InteractionRadius)) return;
  // A touch beside the square has returned above and uses nothing up. The first one inside sets
  // the flag, so further fingers don't call Succeed again.
  if (!std::exchange(touched_, true)) Succeed();
}

void NewTouchInteraction::ListAnswers(Answers& answers) const {
  // With a radius of 0 there is no area to tap, so no answer is listed.
  if (!InteractionIsEnd && interactionInfo->InteractionRadius > 0) answers.Tap(Spot);
}

}  // namespace nimbra
