#pragma once

#include "nimbra/games/gallery/GalleryWalk.h"

namespace nimbra {

// Up to five pictures drift by; the teacher reads four of their pages, and the child taps each.
class GalleryGameModule final : public GalleryWalk {
 public:
  void Describe(Fields& fields) override;
  void StartLesson() override;

  void OnlySpeak();  // she reads the page again, if the child is looking for it
  void SetLoop(bool pause) { pause ? Settle() : Scroll(_lpSpeed); }

 private:
  void OnInit() override;
  std::vector<int> ChoosePages();
  Routine Story() override;
  Routine PlayRound();
  Routine JoinParty();
  Routine BeSad();
  void ReadAgain();
  void ClickAction(GalleryFrame& frame);

  float _lpSpeed = 60;
  double readingEnds_ = 0;
  RoutineHandle sad_;
};

}  // namespace nimbra
