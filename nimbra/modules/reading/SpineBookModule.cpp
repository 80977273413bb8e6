#include "nimbra/modules/reading/SpineBookModule.h"

#include "engine/motion/SkeletonView.h"
#include "nimbra/lesson/book/PageView.h"

namespace nimbra {

// Each page has a view of its own, so that its figures stay while it is turned away.
void SpineBookModule::FillSpinePage(int label) {
  BookFigures& figures = PageUI->figures;
  PageUI->SetContent(figures.Background(_currentPage), LineOf(_currentPage), label, PageCount,
                     false);
  Spine = figures.PutOn(*PageUI->FilledView().Figures, _currentPage);
  if (!Spine) return;
  Spine->onEvent.Add(this, [page = _currentPage](const SkeletonEvent& event) {
    if (ToLower(event.name) == "sound") PlaySound(page);
  });
}

Completion SpineBookModule::StartSpineAnim() {
  return Spine ? PageUI->figures.Play(*Spine, _currentPage) : Completion();
}

}  // namespace nimbra
