/*
 * Wraps a drawn face in a complete SVG document, with a plain background and the gradients that
 * the drawing can name, such as url(#skin).
 */
#include "tools/film/Face.h"

namespace film {
namespace {

// Light from the upper left models what is round.
constexpr char kPaints[] =
    "<defs><radialGradient id='skin' cx='.45' cy='.38' r='.68'><stop stop-color='#ffe0c6'/>"
    "<stop offset='.6' stop-color='#ffcfa9'/><stop offset='1' stop-color='#f2ab82'/>"
    "</radialGradient><radialGradient id='hair' cx='.4' cy='.22' r='.9'>"
    "<stop stop-color='#ffb462'/><stop offset='.45' stop-color='#f28d38'/>"
    "<stop offset='1' stop-color='#cc681c'/></radialGradient>"
    "<linearGradient id='behind' x2='0' y2='1'><stop stop-color='#c2601a'/>"
    "<stop offset='.6' stop-color='#dd7a2a'/><stop offset='1' stop-color='#ee8c3a'/>"
    "</linearGradient><radialGradient id='blush'><stop stop-color='#ff7d84' stop-opacity='.6'/>"
    "<stop offset='1' stop-color='#ff7d84' stop-opacity='0'/></radialGradient></defs>";

}  // namespace

// The view is 4:3; at another ratio of width to height SVG centres it and leaves margins. The
// background spans 0 to 600, so `left` must lie between 0 and 220 for it to fill the frame.
std::string Framed(int width, int height, int left, const std::string& face) {
  return Join("<svg xmlns='http://www.w3.org/2000/svg' width='" + std::to_string(width) +
                  "' height='" + std::to_string(height) + "' viewBox='" + std::to_string(left) +
                  " 176 380 285' stroke-linejoin='round' stroke-linecap='round'>",
              kPaints, "<rect y='176' width='600' height='285' fill='#cfeef2'/>", face, "</svg>");
}

}  // namespace film
