#pragma once

#include <string>
#include <vector>

#include "nimbra/schema/Messages.h"

namespace nimbra {

// A word that the teacher can say, whether it is one of the lesson's or stands on a book's page.
struct WordMess {
  std::string SoundUrl;
  std::string AnimUrl;
  std::string Word;
  const Lecture::Word* Record = nullptr;  // the lesson's; none for a page's

  static std::vector<WordMess> OfLesson();
  static std::vector<WordMess> OfPages(const std::vector<int>& pages);  // each one's first, if any
};

// What a game logs in a course that has neither kind.
void PrintWrongCourseType(const char* type);

}  // namespace nimbra
