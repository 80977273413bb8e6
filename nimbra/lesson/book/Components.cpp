/*
 * Adds the component types of the picture book, from its sheets and their subtitle to the finger
 * and the figures that answer, to the ComponentTypes that the caller hands in.
 */
#include "nimbra/Components.h"

#include "nimbra/lesson/book/ActingPage.h"
#include "nimbra/lesson/book/BindingDye.h"
#include "nimbra/lesson/book/LivelyPage.h"
#include "nimbra/lesson/book/PageFinger.h"
#include "nimbra/lesson/book/PageView.h"
#include "nimbra/lesson/book/TurnPageUI.h"
#include "nimbra/lesson/book/UISubtitleWithHand.h"
#include "nimbra/lesson/book/WordMarker.h"

namespace nimbra {

void AddBookComponents(ComponentTypes& types) {
  types.Add<UISubtitle, UISubtitleWithHand, PageView, TurnPageUI, PageFinger, ActingPage,
            LivelyPage, WordMarker, BindingDye>();
}

}  // namespace nimbra
