#pragma once

#include <map>
#include <memory>
#include <string>

#include "nimbra/Engine.h"

namespace engine {
class RawImage;
class Skeleton;
class SkeletonView;
class Texture;
}  // namespace engine

namespace nimbra {

// The figures of a lesson's picture books, from the "spine" of each cover: the animations "1", "2"
// and so on are that book's pages, each with a background. A page may have a second one, "1-alive",
// in which its figures act as long as the child looks at it. So may the cover, "0"; its background
// is the last. A page without any is its own picture.
//
// Whatever book a page lies in, it is known by its index in the lesson. Reading a book's figures
// takes the time of a frame.
class BookFigures {
 public:
  std::shared_ptr<Texture> Background(int page);  // what they stand before, else the page's picture
  // Lays them over that, into `place`: alive, or still until they play. Null if there are none.
  SkeletonView* PutOn(SceneObject& place, int page);
  Completion Play(SkeletonView& figures, int page);  // once; then they live on, if they can
  // Has the page's living figures act over its picture, if it has such; else that stays, and the
  // answer is null.
  SkeletonView* Enliven(RawImage& picture, SceneObject& place, int page);

 private:
  int Open(int page);  // the book in which it lies; gives its number there
  bool Has(const std::string& animation) const;
  bool Live(int number) const;
  bool StandOn(int number) const;  // on a cover only if they live

  std::shared_ptr<Skeleton> skeleton_;  // null if the open book has none
  int cover_ = -1;
  std::map<int, std::weak_ptr<Texture>> scenery_;  // of pages that are shown, some of them twice
};

}  // namespace nimbra
