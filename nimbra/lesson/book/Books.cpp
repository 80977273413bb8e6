/*
 * Works out to which of the lesson's books a page belongs, and the order and title of each book.
 * Nothing is kept between calls: covers and groups are read from the lesson's records every time.
 */
#include "nimbra/lesson/book/Books.h"

#include <tuple>
#include <vector>

#include "engine/io/Format.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

const Lecture::BookPage* RecordOf(int page) {
  return LectureDataParser::TryGetBookPage(LessonContent().Lesson(), page);
}

bool IsCover(int page) { return LectureDataParser::IsCoverPage(RecordOf(page)); }

std::string GroupOf(int page) {
  const Lecture::BookPage* record = RecordOf(page);
  return record ? record->group_id() : "";
}

std::vector<int> Covers() {
  std::vector<int> covers;
  for (int page = 0; page < LessonContent().GetBookPagesCount(); ++page)
    if (IsCover(page)) covers.push_back(page);
  return covers;
}

}  // namespace

PlaceInBook PlaceOf(int page) {
  const std::string group = GroupOf(page);
  // A group counts only if it has a cover at or before the page; otherwise, skipping other groups
  // could pass over the covers there are.
  const bool isNamed = !group.empty() && std::ranges::any_of(Covers(), [&](int cover) {
    return cover <= page && GroupOf(cover) == group;
  });
  // Walks back to the cover and counts on the way. With ungrouped covers at 0 and 5, page 7 counts
  // itself and 6, then stops at 5 as number 2.
  PlaceInBook place{page, 0};
  for (; place.cover > 0; --place.cover) {
    if (isNamed && GroupOf(place.cover) != group) continue;  // another book's
    if (IsCover(place.cover)) break;
    ++place.number;
  }
  return place;
}

// Covers 0, 5 and 9 with the orders 2, none and 1 get the places 2, 2 and 1. So 9 has index 0, and
// the tie goes by page: 0 has index 1, 5 has 2.
int IndexOfBook(int cover) {
  const std::vector<int> covers = Covers();
  // One that names no order follows the one before it.
  const auto placeInWeek = [&](int cover) {
    int place = 0;
    for (const int other : covers) {
      const Json& order = Member(LessonContent().GetBookPagesJasonData(other), "order_in_week");
      if (other <= cover) place = ParseInt(TextOf(order)).value_or(place);
    }
    return std::tuple(place, cover);
  };
  return std::ranges::count_if(covers,
                               [&](int other) { return placeInWeek(other) < placeInWeek(cover); });
}

std::string TitleOfBook(int cover) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  // A lone book takes the course name, even if its cover has a line.
  const std::string own = Covers().size() > 1 ? lesson.GetStoryPageLineUrl(cover) : "";
  return own.empty() ? lesson.Lesson().course_name() : own;
}

}  // namespace nimbra
