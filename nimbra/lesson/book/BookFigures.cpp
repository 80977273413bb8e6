#include "nimbra/lesson/book/BookFigures.h"

#include <limits>

#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/book/LivelyPage.h"
#include "nimbra/lesson/book/PageWords.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {

void BookFigures::Load(int cover) {
  skeleton_ = LessonContent().GetBookSDA(cover);
  cover_ = cover;
}

std::optional<int> BookFigures::FindLive(int page) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  int cover = page;
  while (cover > 0 && !lesson.IsCoverPage(cover)) --cover;
  // A lesson need not have a book.
  const Lecture::BookPage* record = LectureDataParser::TryGetBookPage(lesson.Lesson(), cover);
  if (!record || !record->has_spine()) return {};
  if (cover_ != cover) Load(cover);
  return Live(page - cover) ? std::optional(page - cover) : std::nullopt;
}

bool BookFigures::Live(int number) const { return skeleton_ && skeleton_->Find(Alive(number)); }

std::shared_ptr<Texture> BookFigures::Background(int page, int number) const {
  const Lecture::Lesson& lesson = LessonContent().Lesson();
  const int last = std::numeric_limits<int>::max();
  const int place = number == 0 && Live(0) ? last : number;
  const std::string url = skeleton_ ? DataTransTool::TryGetSpineBgUrl(lesson, place, cover_) : "";
  return DownloadManager::S().GetDownloadedImage(
      url.empty() ? LessonContent().GetStoryPagePicUrl(page) : url);
}

SkeletonView* BookFigures::PutOn(SceneObject& place, int number) const {
  SkeletonView* figures = SceneObject::Make("Spine", &place)->Add<SkeletonView>();
  figures->SetSkeleton(skeleton_);
  const std::string page = std::to_string(number);
  if (!figures->Has(page)) {
    PrintError("The book's animation has no page {0}", number);
    figures->object->Destroy();
    return nullptr;
  }
  figures->object->SetSize(kPageUnits);
  figures->object->SetLocalScale(place.Size().x / kPageUnits.x);
  const bool live = Live(number);
  figures->Play(live ? Alive(number) : page, live);
  figures->timeScale = live ? 1 : 0;
  if (LivelyPage* life = place.Get<LivelyPage>()) life->Show(cover_ + number, *figures);
  return figures;
}

SkeletonView* BookFigures::Enliven(RawImage& picture, SceneObject& place, int page) {
  const std::optional<int> number = FindLive(page);
  if (!number) return nullptr;
  std::weak_ptr<Texture>& scenery = scenery_[page];
  if (scenery.expired()) {
    picture.texture = Background(page, *number);
    scenery = picture.texture;
  }
  picture.texture = scenery.lock();
  return PutOn(place, *number);
}

}  // namespace nimbra
