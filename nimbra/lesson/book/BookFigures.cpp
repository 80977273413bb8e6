/*
 * Finds the animated figures for a page of the lesson's books and puts them into the scene. Each
 * public method first calls Open, which switches to the page's book and turns the page's index in
 * the lesson into the number that names its animations. Has, Live and StandOn answer for that open
 * book alone, so they must not be asked before. Enliven joins Background and PutOn.
 */
#include "nimbra/lesson/book/BookFigures.h"

#include <limits>

#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/book/Books.h"
#include "nimbra/lesson/book/LivelyPage.h"
#include "nimbra/lesson/book/PageWords.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/props/ScaleToWidth.h"

namespace nimbra {
namespace {

std::string Alive(int number) { return std::to_string(number) + "-alive"; }

}  // namespace

int BookFigures::Open(int page) {
  const PlaceInBook place = PlaceOf(page);
  // cover_ starts at -1, so the first page fetches a skeleton; further pages of the same book skip
  // the slow GetBookSDA.
  if (std::exchange(cover_, place.cover) != place.cover)
    skeleton_ = LessonContent().GetBookSDA(place.cover);
  return place.number;
}

bool BookFigures::Has(const std::string& animation) const {
  return skeleton_ && skeleton_->Find(animation);
}

// Page 3 needs both "3-alive" and "3", since Play runs "3" once and then loops the other.
bool BookFigures::Live(int number) const {
  return Has(Alive(number)) && Has(std::to_string(number));
}

bool BookFigures::StandOn(int number) const {
  return number > 0 ? Has(std::to_string(number)) : Live(0);
}

std::shared_ptr<Texture> BookFigures::Background(int page) {
  const int number = Open(page);
  const int last = std::numeric_limits<int>::max();
  const std::string url = StandOn(number)
                              ? DataTransTool::TryGetSpineBgUrl(LessonContent().Lesson(),
                                                                number == 0 ? last : number, cover_)
                              : "";
  return DownloadManager::S().GetDownloadedImage(
      url.empty() ? LessonContent().GetStoryPagePicUrl(page) : url);
}

SkeletonView* BookFigures::PutOn(SceneObject& place, int page) {
  const int number = Open(page);
  if (!StandOn(number)) {
    if (skeleton_ && number > 0) PrintError("The book's animation has no page {0}", number);
    return nullptr;
  }
  SkeletonView* figures = SceneObject::Make("Spine", &place)->Add<SkeletonView>();
  figures->SetSkeleton(skeleton_);
  figures->object->SetSize(kPageUnits);
  // A place half as wide as kPageUnits gives a scale of 0.5.
  figures->object->SetLocalScale(place.Size().x / kPageUnits.x);
  ScaleToWidth& frame = *place.GetOrAdd<ScaleToWidth>();  // it may change with the screen
  frame.DrawnFor = kPageUnits.x;
  frame.Parts = {figures->object};
  const bool live = Live(number);
  figures->Play(live ? Alive(number) : std::to_string(number), live);
  // At 0 a page that isn't live stands still until Play sets the speed to 1.
  figures->timeScale = live ? 1 : 0;
  if (LivelyPage* life = place.Get<LivelyPage>()) life->Show(page, *figures);
  return figures;
}

Completion BookFigures::Play(SkeletonView& figures, int page) {
  const int number = Open(page);
  const std::string once = std::to_string(number);
  figures.timeScale = 1;
  return Live(number) ? figures.PlayThenLoop(once, Alive(number)) : figures.Play(once);
}

SkeletonView* BookFigures::Enliven(RawImage& picture, SceneObject& place, int page) {
  if (!Live(Open(page))) return nullptr;
  std::weak_ptr<Texture>& scenery = scenery_[page];
  if (scenery.expired()) {
    // The picture must take the texture first: scenery_ holds it weakly and would lose one that
    // nobody else keeps. While some view still shows the page, its texture is shared and not
    // fetched again.
    picture.texture = Background(page);
    scenery = picture.texture;
  }
  picture.texture = scenery.lock();
  return PutOn(place, page);
}

}  // namespace nimbra
