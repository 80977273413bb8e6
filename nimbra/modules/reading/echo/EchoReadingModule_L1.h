#pragma once

#include "nimbra/modules/reading/echo/EchoModule.h"

namespace nimbra {

class ReadingPace;

// Echo reading for beginners: each page after her slow reading, and again after her usual one. The
// book is read as often as the child likes.
class EchoReadingModule_L1 final : public EchoModule {
 public:
  EchoReadingModule_L1()
      : EchoModule({.turns = 2, .commandAfterSilence = false, .pagePictures = true}) {}
  void Describe(Fields& fields) override;

 private:
  void OnInit() override;
  Routine Story() override;
  Turn TeacherAnimojiSpeak() override;

  Ref<ReadingPace> Pace;
};

}  // namespace nimbra
