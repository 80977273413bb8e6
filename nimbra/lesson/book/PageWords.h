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

// The page's "picture_book_words", in their order. One without a readable place is logged and left
// out.
std::vector<WordCard> ReadWordCards(int page);
// The first of them, or an empty one.
const Lecture::PictureBookWords& FirstWordOn(int page);
// Whether it is one of them, or the page's line says it.
bool HasWord(int page, const std::string& word);

}  // namespace nimbra
