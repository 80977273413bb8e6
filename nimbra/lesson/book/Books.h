// The books of a lesson. Each begins with its cover; where their pages are mixed, these name the
// group of their cover.
#pragma once

#include <string>

namespace nimbra {

struct PlaceInBook {
  int cover = 0;   // of the book, as a page of the lesson; page 0, if no cover comes before
  int number = 0;  // of the page, counted from there
};
PlaceInBook PlaceOf(int page);

int IndexOfBook(int cover);  // in the week's order, from 0
// What the cover bears: the course's name, but each of several books has its own.
std::string TitleOfBook(int cover);

}  // namespace nimbra
