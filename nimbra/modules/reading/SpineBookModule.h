#pragma once

#include "nimbra/lesson/book/BookModule.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// The base of modules whose book may bring an animation, which they play once a page has been read.
class SpineBookModule : public BookModule {
 protected:
  // Fills the next view with the current page and its figures, still or alive. Their "sound" events
  // play the sound of the lesson's word with the page's index.
  void FillSpinePage(int label);
  Completion StartSpineAnim();  // from its beginning; over at once on a page that has none

 private:
  Ref<SkeletonView> Spine;  // of the page at hand
};

}  // namespace nimbra
