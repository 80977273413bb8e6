#pragma once

#include "nimbra/games/album/BookPro.h"

namespace nimbra {

// Leafs through a book by itself, as far as the book allows. Its pages can't be dragged.
class AutoFlip final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<BookPro> ControledBook;  // none: its object's
  FlipMode Mode = FlipMode::RightToLeft;
  float PageFlipTime = 1;
  float DelayBeforeStart = 0;
  float TimeBetweenPages = 5;
  bool AutoStartFlip = true;  // for its owner to read: only `StartFlipping` starts it

  void StartFlipping();
  bool IsFlipping() const { return flipping_.Running(); }
  void FlipRightPage() { FlipOne(FlipMode::RightToLeft); }
  void FlipLeftPage() { FlipOne(FlipMode::LeftToRight); }

 private:
  void OnStart() override { Book().interactable = false; }
  BookPro& Book();
  bool FlipOne(FlipMode mode);
  Routine FlipAll();

  RoutineHandle flipping_;
};

}  // namespace nimbra
