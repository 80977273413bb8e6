/*
 * Swaps a page's plain picture for its living figures: Begin first clears away the last page, then
 * shows Stage only if Enliven gave figures.
 */
#include "nimbra/lesson/book/ActingPage.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"

namespace nimbra {

void ActingPage::Describe(Fields& fields) {
  fields("Stage", Stage)("Scenery", Scenery)("Figures", Figures);
}

bool ActingPage::Begin(int page) {
  Clear();
  const bool acts = figures_.Enliven(*Scenery, *Figures, page);
  Stage->SetActive(acts);
  return acts;
}

void ActingPage::Clear() {
  Stage->SetActive(false);
  Figures->DestroyChildren();
  // Lets go of the texture, which BookFigures holds only weakly.
  Scenery->texture = nullptr;
}

}  // namespace nimbra
