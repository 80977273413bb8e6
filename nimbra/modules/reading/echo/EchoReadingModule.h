#pragma once

#include "nimbra/modules/reading/echo/EchoModule.h"

namespace nimbra {

class PrevPageButton;

// Echo reading, once through the book. A child who knows the course may go back a page.
class EchoReadingModule final : public EchoModule {
 public:
  EchoReadingModule() : EchoModule({.countsShownPages = true}) {}
  void Describe(Fields& fields) override;
  void StartPrevPage();

 private:
  void OnInit() override;
  Routine Story() override;
  Routine PrevPage();
  void BeforePage() override;
  Turn TeacherAnimojiSpeak() override;
  void AfterFill() override;

  Ref<PrevPageButton> PrevPageBtn;
};

}  // namespace nimbra
