// What both views of the face are drawn with.
#pragma once

#include <sstream>
#include <string>

namespace film {

inline constexpr char kSkin[] = "url(#skin)", kShade[] = "#f3b98f", kDark[] = "#7a2d48",
                      kTongue[] = "#ff8694", kLip[] = "#f2777c";

// Texts and numbers, parted by blanks.
std::string Join(const auto&... pieces) {
  std::ostringstream text;
  ((text << pieces << ' '), ...);
  return text.str();
}

// From the glasses to the chin, in a frame of 380 x 285 units whose left edge is at `left`.
std::string Framed(int width, int height, int left, const std::string& face);

}  // namespace film
