#pragma once

#include "nimbra/modules/reading/echo/EchoModule.h"

namespace nimbra {

// Echo reading of a review's two books, one after the other, with a third try for each page.
class EchoReading_Review final : public EchoModule {
 public:
  EchoReading_Review() : EchoModule({.tries = 3, .reportsAfterStars = true}) {}
  void Describe(Fields& fields) override;

 private:
  void OnInit() override;
  Routine Story() override;
  Routine ChangeBook();
  void OpenSecondBook();
  bool EndsBook() const override { return _secondStartIndex == 0 && IsCover(_currentPage); }

  Ref<SceneObject> SecondBook;  // what takes the place of `TurnPageParent`

  int _secondStartIndex = 0;  // the second book's cover, once it has begun
};

}  // namespace nimbra
