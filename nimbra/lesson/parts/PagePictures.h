#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// The animated pictures that a lesson lays over its book's pages: those of "spine_animation", each
// with the animations "p1", "p2" and so on.
class PagePictures : public Object {
 public:
  float animationTime = 0;  // of the longest that was loaded

  // There are `count` of them on each of the `pages` views that take turns.
  void InitSkeletonGraphic(int count, int pages);
  // Puts picture `index` of book page `page` on view `pageNum`, standing still.
  void LoadSkeletonAsset(int index, int page, SceneObject* transform, int pageNum);
  void StartSpineAnimation(int page);  // of that view

 private:
  std::vector<Refs<SkeletonView>> _skeletonGraphic;  // by view, then by picture
};

}  // namespace nimbra
