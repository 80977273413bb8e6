/*
 * Switches a stroke's star between whole and burst. A burst plays its particles while the image
 * fades; BackState undoes both. Alpha changes go through SetAlpha, which stops a running fade
 * first, so that it can't overwrite the new value.
 */
#include "nimbra/modules/vocabulary/tracing/LetterStar.h"

#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {

void LetterStar::StarBomb() {
  canBack = true;
  object->SetLocalScale(1.3f);
  AudioManager::S().PlayAudioClip("WriteLetter/StarClick", 0.2f);
  ShowAnew(*object->Child(0));
  ShowStar(true);
  Tween::Fade(object->Get<Image>(), 0, 0.2f).With(Ease::Linear);
}

void LetterStar::BackState() {
  ShowStar(true);
  // A star that has never burst keeps its scale, which may still be growing.
  if (!canBack) return;
  object->Child(0)->SetActive(false);
  object->SetLocalScale(1);
}

void LetterStar::SetStarColor(StarColorEnum col) {
  constexpr float kAlphas[] = {1, 0.5f, 0.3f};
  SetAlpha(kAlphas[static_cast<int>(col)]);
}

void LetterStar::SetAlpha(float alpha) {
  Tween::KillAll(object, Tween::Property::Color);
  object->Get<Image>()->color = kWhite.WithAlpha(alpha);
}

}  // namespace nimbra
