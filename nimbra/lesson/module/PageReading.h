#pragma once

#include "nimbra/Engine.h"

namespace Zuvo::Proto::Lecture {
class BookPage;
}

namespace nimbra {

// The teacher begins to read a page of the lesson, for so many seconds; whoever shows it can
// follow.
struct PageReading {
  Event<const Lecture::BookPage&, float> onBegin;

  static PageReading& S() { return Service<PageReading>(); }
};

}  // namespace nimbra
