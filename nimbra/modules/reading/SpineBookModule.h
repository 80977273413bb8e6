#pragma once

#include <memory>

#include "nimbra/lesson/book/BookModule.h"

namespace engine {
class Skeleton;
}

namespace nimbra {

// The base of modules whose book may bring an animation: its cover's "spine" has a background for
// each page, and figures that move on it in the animations "1", "2" and so on.
class SpineBookModule : public BookModule {
 protected:
  void InitSpine(int cover);  // in place of the last book's
  // `number` counts the pages of that book from 1.
  std::shared_ptr<Texture> GetPageTexture(int page, int number) const;
  // Puts the figures on the view that was filled last, standing still. Their "sound" events play
  // the sound of the lesson's word with that index.
  void SetSpineAnim(int number, int sound);
  Completion StartSpineAnim();  // from its beginning; over at once on a page that has none

 private:
  std::shared_ptr<Skeleton> skeleton_;
  int cover_ = 0;
  Ref<SkeletonView> Spine;  // of the page at hand
};

}  // namespace nimbra
