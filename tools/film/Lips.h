#pragma once

#include <string>

namespace film {

// The teacher's face from the front, by its mouth. It is symmetric.
struct FrontView {
  double halfWidth, corners, top, bottom;    // of the opening: its edges count in the middle
  double flatTop, flatBottom;                // how far those edges stay flat
  double roundTop, roundBottom;              // and how they bend into the corners
  double upperLip, lowerLip;                 // thickness
  double chin;                               // how far it drops
  double upperTeeth, lowerTeeth;             // their edges
  double bite;                               // how far the upper ones lie on the lip
  double tongueFoot, tongueBack, tongueTop;  // half its width below and above, and how high it is
  double tip;                                // how far it hangs out
  double cheekOut, cheekUp;

  std::string Draw(int width, int height) const;
};

// The same face from the side.
struct SideView {
  double jaw;  // how far the chin drops
  double lowerTeeth;
  double cornerX, cornerY;                // of the opening
  double upperX, upperY, lowerX, lowerY;  // its edges in front
  double upperLip, lowerLip;              // thickness
  double upperSag, lowerSag;              // of the edges
  double tongue[5][2]{};                  // its middle line, from the root over the back to the tip

  std::string Draw(int width, int height) const;
};

// How a mouth stands.
struct Lips {
  // While it says a sound, of which `share` has passed: some glide from one vowel to another.
  static Lips Of(const std::string& phoneme, double share);
  static Lips Silent();
  Lips Towards(const Lips& other, double share) const;

  FrontView front;
  SideView side;
};

}  // namespace film
