/*
 * Shows the button by the page reached, first stopping what an earlier call left waiting, so that
 * an old delay does not hide it on a newer page.
 */
#include "nimbra/modules/reading/PrevPageButton.h"

#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/Progress.h"

namespace nimbra {

void PrevPageButton::ShowPrevPageBtn(int pageNum, int pageCount) {
  PrintProgress(Severity::Error, "ShowPrevPageBtn:{0},PageCount:{1}", pageNum, pageCount);
  StopAllRoutines();
  const bool mayGoBack =
      ApplicationManager::S().HaveLearned && pageNum >= 2 && pageNum <= pageCount;
  // Of five pages, 1 hides it, 2 to 4 show it, and 5 leaves it as it was and hides it later.
  if (!mayGoBack || pageNum < pageCount) return object->SetActive(mayGoBack);
  if (object->IsShown()) Delay(2, [this] { object->SetActive(false); });
}

}  // namespace nimbra
