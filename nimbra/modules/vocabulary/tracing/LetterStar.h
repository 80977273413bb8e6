#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// A star on a stroke, which bursts when the finger comes by. Its object has an image, and the
// burst's particles as its first child.
class LetterStar : public Component {
 public:
  enum class StarColorEnum { Deep, Middle, Light };

  void StarBomb();
  void BackState();  // as before its burst
  void SetStarColor(StarColorEnum col);
  void ShowStar(bool show) { SetAlpha(show ? 1 : 0); }

 private:
  void SetAlpha(float alpha);

  bool canBack = false;
};

}  // namespace nimbra
