/*
 * Answers a tap with an effect, a sound and a move, then returns the figure to its rest. Whether
 * an answer is under way is read from the animation that is playing, so a move started by the
 * owner ends the answer without any flag to reset.
 */
#include "nimbra/props/TapFigure.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {

void TapFigure::Describe(Fields& fields) {
  fields("CanClick", CanClick)("Figure", Optional(Figure))("Answer", Answer)("Rest", Rest)(
      "Effect", Optional(Effect));
  fields("Sound", Sound)("Volume", Volume)("LoopsForSound", LoopsForSound)("Every", Every);
  fields.Choice("Again", Again, {"ignored", "restartsEffect", "playsAnew"});
}

Ref<SkeletonView> TapFigure::View() const {
  return Figure ? Figure.Get() : object->Get<SkeletonView>();
}

bool TapFigure::IsAnswering() const { return View()->Animation() == Answer; }

void TapFigure::Tap() {
  // Real time is compared, so the wait between answers also runs out during a pause.
  if (!CanClick || (answeredAt_ && Now().realTime - *answeredAt_ < Every)) return;
  if (IsAnswering()) {
    if (Again == SecondTap::RestartsEffect) RestartEffect();
    if (Again != SecondTap::PlaysAnew) return;
  }

  answeredAt_ = Now().realTime;
  RestartEffect();
  const float seconds = Sound.empty() ? 0 : AudioManager::S().PlayAudioClip(Sound, Volume);
  // An earlier loop would otherwise wake during the new answer and end it too soon.
  looping_.Stop();
  if (LoopsForSound) {
    looping_ = StartRoutine(LoopFor(seconds));
  } else {
    View()->PlayThenLoop(Answer, Rest);
  }
}

void TapFigure::RestartEffect() {
  if (Effect) ShowAnew(*Effect);
}

Routine TapFigure::LoopFor(float seconds) {
  View()->Play(Answer, true);
  co_await Seconds(seconds);
  // The owner may have begun another move meanwhile, which must not be replaced.
  if (IsAnswering()) View()->Play(Rest, true);
}

}  // namespace nimbra
