#pragma once

#include "nimbra/modules/reading/echo/EchoModule.h"

namespace nimbra {

// Echo reading for beginners: each page after her slow reading, and again after her usual one. The
// book is read as often as the child likes.
class EchoReadingModule_L1 final : public EchoModule {
 public:
  EchoReadingModule_L1()
      : EchoModule({.turns = 2, .commandAfterSilence = false, .pagePictures = true}) {}

 private:
  void OnInit() override;
  Routine Story() override;
  Turn TeacherAnimojiSpeak() override;
};

}  // namespace nimbra
