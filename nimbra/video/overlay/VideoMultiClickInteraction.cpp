#include "nimbra/video/overlay/VideoMultiClickInteraction.h"

#include "nimbra/effects/EffectManager.h"

namespace nimbra {

// The squares may overlap, and the earlier one wins: so the presses come here, not to the options.
void VideoMultiClickInteraction::Furnish(OptionIntercationObject& option) {
  option.object->SetSize(Vec2(2 * option.radius));
  option.FadeIn();
}

// Also in the second that it lingers after its end.
void VideoMultiClickInteraction::OnPointerDown(PointerEvent& event) {
  const std::optional<Vec2> point = event.LocalPoint(*object);
  if (!point) return;
  const auto hit = std::ranges::find_if(options_, [&](const OptionIntercationObject* option) {
    return IsInSquare(*point, option->coordinate, option->radius);
  });
  if (hit == options_.end()) {
    EffectManager::S().PlayEffect("quiz_click_cfx", object->ToWorld({*point, 0}));
    return;
  }
  EffectManager::S().PlayEffect("correct_in_cfx", (*hit)->object->Position());
  (*hit)->OnClick(interactionInfo->InteractionHideEffect);
  options_.erase(hit);
  if (options_.empty()) Succeed();
}

void VideoMultiClickInteraction::ListAnswers(Answers& answers) const {
  for (const OptionIntercationObject* option : options_)
    if (option->radius > 0) answers.Tap(option->object);
}

}  // namespace nimbra
