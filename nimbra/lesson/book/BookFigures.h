#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "nimbra/Engine.h"

namespace engine {
class RawImage;
class Skeleton;
class SkeletonView;
class Texture;
}  // namespace engine

namespace nimbra {

// The figures of a picture book, from the "spine" of its cover: the animations "1", "2" and so on
// are its pages, each with a background. A page may have a second one, "1-alive", in which its
// figures act as long as the child looks at it. So may the cover, "0"; its background is the last.
class BookFigures {
 public:
  static std::string Alive(int number) { return std::to_string(number) + "-alive"; }

  void Load(int cover);  // in place of the last book's; none if its record lacks a file
  explicit operator bool() const { return skeleton_ != nullptr; }
  bool Live(int number) const;
  std::shared_ptr<Texture> Background(int page, int number) const;  // else the page's own picture
  // Lays those of a page over its picture, into `place`. Null, with a line in the log, if there is
  // no such page.
  SkeletonView* PutOn(SceneObject& place, int number) const;
  // The same for a page of the lesson whose picture is shown, if it lives; else that stays, and the
  // answer is null.
  SkeletonView* Enliven(RawImage& picture, SceneObject& place, int page);

 private:
  std::optional<int> FindLive(int page);  // its number in its book, which it loads

  std::shared_ptr<Skeleton> skeleton_;
  std::map<int, std::weak_ptr<Texture>> scenery_;  // of pages that are shown, some of them twice
  int cover_ = -1;
};

}  // namespace nimbra
