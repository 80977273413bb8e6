/*
 * Hides a change of scene behind a still picture, clouds or the loading picture. `HoldPicture` and
 * `Close` put covers up, and `Open` starts `Part`, which waits for the clouds to meet before it
 * removes what lies beneath them. Both covering calls stop a parting under way, so that it cannot
 * take the new cover away.
 */
#include "nimbra/framework/Curtain.h"

#include <utility>

#include "engine/core/Fields.h"
#include "engine/draw/Display.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Animator.h"
#include "nimbra/framework/UIManager.h"

namespace nimbra {

Curtain& Curtain::Current() {
  SceneObject& windows = *UIManager::S().object;
  Curtain* curtain = windows.FindBelow<Curtain>();
  return curtain ? *curtain : *windows.Add<Curtain>();
}

void Curtain::Describe(Fields& fields) { fields("First", First)("Last", Last)("Clouds", Clouds); }

bool Curtain::HoldsPicture() const { return Last->object->IsActive(); }

void Curtain::HoldPicture() {
  // A second call keeps the first picture.
  if (HoldsPicture()) return;
  parting_.Stop();
  Last->texture = KeepPicture();
  Last->object->SetActive(Last->texture != nullptr);
  Clouds->object->SetActive(false);
}

void Curtain::Close() {
  // Active clouds without a parting are closed or still closing, so the animation is not started
  // again.
  if (Clouds->object->IsActive() && !parting_.Running()) return;  // it is closed
  parting_.Stop();
  if (std::exchange(nothingSeenYet_, false)) return First->SetActive(true);
  Clouds->object->SetActive(true);
  closing_ = Clouds->Play("Close");
}

void Curtain::Open() {
  if (!parting_.Running()) parting_ = StartRoutine(Part());
}

Routine Curtain::Part() {
  // Lets `Open` be called right after `Close`: the covers below go only once the clouds hide them.
  if (Clouds->object->IsActive()) co_await closing_;
  First->SetActive(false);
  Last->object->SetActive(false);
  Last->texture = nullptr;
  if (!Clouds->object->IsActive()) co_return;
  co_await Clouds->Play("Open");
  Clouds->object->SetActive(false);
}

}  // namespace nimbra
