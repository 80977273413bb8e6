#include "nimbra/Components.h"

#include "nimbra/lesson/book/ActingPage.h"
#include "nimbra/lesson/book/PageFinger.h"
#include "nimbra/lesson/book/PageView.h"
#include "nimbra/lesson/book/TurnPageUI.h"
#include "nimbra/lesson/book/UISubtitleWithHand.h"

namespace nimbra {

void AddBookComponents(ComponentTypes& types) {
  types.Add<UISubtitle, UISubtitleWithHand, PageView, TurnPageUI, PageFinger, ActingPage>();
}

}  // namespace nimbra
