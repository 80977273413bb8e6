#include "nimbra/modules/reading/SpineBookModule.h"

#include "engine/motion/SkeletonView.h"
#include "nimbra/lesson/book/PageView.h"

namespace nimbra {

// Each page has a view of its own, so that its figures stay while it is turned away.
void SpineBookModule::SetSpineAnim(int number, int sound) {
  Spine = nullptr;
  number_ = number;
  const BookFigures& figures = PageUI->figures;
  if (!figures || (number < 1 && !figures.Live(number))) return;
  Spine = figures.PutOn(*PageUI->FilledView().Figures, number);
  if (!Spine) return;
  Spine->onEvent.Add(this, [sound](const SkeletonEvent& event) {
    if (ToLower(event.name) == "sound") PlaySound(sound);
  });
}

Completion SpineBookModule::StartSpineAnim() {
  if (!Spine) return {};
  Spine->timeScale = 1;
  const std::string page = std::to_string(number_);
  return PageUI->figures.Live(number_) ? Spine->PlayThenLoop(page, BookFigures::Alive(number_))
                                       : Spine->Play(page);
}

}  // namespace nimbra
