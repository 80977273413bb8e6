#pragma once

#include "nimbra/modules/reading/echo/EchoModule.h"

namespace nimbra {

class PrevPageButton;

// Echo reading, once through the book. A child who knows the course may go back a page.
class EchoReadingModule final : public EchoModule {
 public:
  static constexpr int EndSentence = 11;

  EchoReadingModule() : EchoModule({.countsShownPages = true}) {}
  void Describe(Fields& fields) override;
  void StartPrevPage();

 private:
  void OnInit() override;
  Routine Story() override;
  Routine PrevPage();
  void AfterFill() override;

  Ref<PrevPageButton> PrevPageBtn;
};

}  // namespace nimbra
