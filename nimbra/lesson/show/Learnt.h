#pragma once

#include <string>

#include "nimbra/schema/Messages.h"

namespace nimbra {

// What a module's end shows of a word or a page that was learnt.
struct Learnt {
  static constexpr size_t kMost = 6;  // of them at one end

  std::string picture;  // its address
  std::string word;     // below the picture; may be empty
  bool cutOut = false;  // the picture has no background

  static Learnt Of(const Lecture::Word& word);
  static Learnt Of(const Lecture::BookPage& page);
  bool operator==(const Learnt&) const = default;
};

}  // namespace nimbra
