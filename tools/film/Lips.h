#pragma once

#include <string>

namespace film {

// How a mouth stands; each from 0 to 1.
struct Lips {
  static Lips Of(const std::string& phoneme);
  Lips Towards(const Lips& other, double share) const;

  // The lower half of a face, as SVG that fills the picture.
  std::string FromFront(int width, int height) const;
  std::string FromSide(int width, int height) const;

  double open = 0, wide = 0.5, tongue = 0;
};

}  // namespace film
