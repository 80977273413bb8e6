#pragma once

#include "nimbra/lesson/book/BookModule.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// The base of modules whose book may bring an animation, which they play once a page has been read.
class SpineBookModule : public BookModule {
 protected:
  void InitSpine(int cover) { PageUI->figures.Load(cover); }  // in place of the last book's
  // `number` counts the pages of that book from 1.
  std::shared_ptr<Texture> GetPageTexture(int page, int number) const {
    return PageUI->figures.Background(page, number);
  }
  // Puts the figures on the view that was filled last, still or alive. Their "sound" events play
  // the sound of the lesson's word with that index.
  void SetSpineAnim(int number, int sound);
  Completion StartSpineAnim();  // from its beginning; over at once on a page that has none

 private:
  Ref<SkeletonView> Spine;  // of the page at hand
  int number_ = 0;
};

}  // namespace nimbra
