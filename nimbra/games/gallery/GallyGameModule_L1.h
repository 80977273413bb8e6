#pragma once

#include "nimbra/games/gallery/GalleryWalk.h"

namespace nimbra {

// Four pictures pass by with their words; the teacher reads each page, and the child taps it.
class GallyGameModule_L1 final : public GalleryWalk {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnInit() override;
  Routine Story() override;
  Routine SpeakAndSelect();
  Routine ErrorDeal();
  void ClickItem(GalleryFrame& frame);

  RoutineHandle errorCor;
};

}  // namespace nimbra
