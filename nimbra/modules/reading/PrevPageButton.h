#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Lets a child who knows the course go back a page: the part `LessonModule.Reading.PrevPageButton`.
// A tap is the operation "StartPrevPage" of its module.
class PrevPageButton final : public Component {
 public:
  // From the second of the pages that are read; on the last it stays for two more seconds.
  void ShowPrevPageBtn(int pageNum, int pageCount);
};

}  // namespace nimbra
