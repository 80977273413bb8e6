// Places and words on a page of a picture book.
#pragma once

#include <string>
#include <vector>

#include "nimbra/lesson/parts/WordCardItem.h"
#include "nimbra/schema/Messages.h"

namespace Zuvo::Proto::Lecture {
class PictureBookWords;
}

namespace nimbra {

// Lessons give places in these units, from the top left, however large the page is shown.
inline constexpr Vec2 kPageUnits{1880, 1200};

// Between shares of a page, from its top left, and the own space of an object that lies over it.
Vec3 PlaceOnPage(const SceneObject& page, Vec2 shares);
Vec2 SharesOfPage(const SceneObject& page, Vec2 localPoint);

// What a cover bears: the course's name, but each of several books has its own.
std::string TitleOfBook(int cover);

// The page's "picture_book_words", in their order. One without a readable place is logged and left
// out.
std::vector<WordCard> ReadWordCards(int page);
// The first of them, or an empty one.
const Lecture::PictureBookWords& FirstWordOn(int page);

}  // namespace nimbra
