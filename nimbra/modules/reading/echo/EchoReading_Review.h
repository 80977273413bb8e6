#pragma once

#include "nimbra/modules/reading/echo/EchoModule.h"

namespace nimbra {

class ActingPage;

// Echo reading of a review's two books, one after the other, with a third try for each page.
class EchoReading_Review final : public EchoModule {
 public:
  EchoReading_Review() : EchoModule({.tries = 3, .reportsAfterStars = true}) {}
  void Describe(Fields& fields) override;

 private:
  void OnInit() override;
  Routine Story() override;
  Routine ChangeBook();
  void PlaceNextCover();
  bool EndsBook() const override { return _secondStartIndex == 0 && IsCover(_currentPage); }
  int NumberInBook() const override { return _currentPage - _secondStartIndex; }

  // The second cover's picture, with its figures. It comes first, and the book behind it.
  Ref<RawImage> NextCover;
  Ref<ActingPage> NextFigures;

  int _secondStartIndex = 0;  // the second book's cover, once it has begun
};

}  // namespace nimbra
