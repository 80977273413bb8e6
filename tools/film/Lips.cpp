#include "tools/film/Lips.h"

#include <cmath>
#include <sstream>
#include <string_view>

namespace film {
namespace {

// clang-format off
constexpr std::pair<std::string_view, Lips> kShapes[] = {
    //                           open  wide  tongue
    {" m b p ",                 {0.00, 0.40, 0}},
    {" f v ",                   {0.12, 0.55, 0}},
    {" th dh ",                 {0.35, 0.60, 1}},
    {" l ",                     {0.50, 0.55, 1}},
    {" t d n ",                 {0.28, 0.60, 0.7}},
    {" s z ",                   {0.15, 0.85, 0}},
    {" sh ch jh zh r er ",      {0.30, 0.20, 0}},
    {" w uw uh ",               {0.30, 0.00, 0}},
    {" ow oy ao ",              {0.70, 0.10, 0}},
    {" iy y ih ",               {0.28, 1.00, 0.2}},
    {" eh ey ",                 {0.55, 0.85, 0.2}},
    {" ae ay ",                 {0.90, 0.85, 0}},
    {" aa aw ",                 {1.00, 0.50, 0}},
    {" ah ax hh k g ng ",       {0.55, 0.55, 0}},
};
// clang-format on

std::string Join(const auto&... pieces) {
  std::ostringstream text;
  ((text << pieces << ' '), ...);
  return text.str();
}

// The face is drawn around the middle of its mouth, and is 400 units high.
std::string Framed(int width, int height, const std::string& face) {
  return "<svg xmlns='http://www.w3.org/2000/svg' width='" + std::to_string(width) + "' height='" +
         std::to_string(height) + "' viewBox='-200 -200 400 400' stroke-linejoin='round'" +
         " stroke-linecap='round'><rect x='-900' y='-900' width='1800' height='1800'" +
         " fill='#cfeef2'/>" + face + "</svg>";
}

}  // namespace

Lips Lips::Of(const std::string& phoneme) {
  for (const auto& [phonemes, lips] : kShapes) {
    if (phonemes.find(' ' + phoneme + ' ') != phonemes.npos) return lips;
  }
  return {};
}

Lips Lips::Towards(const Lips& other, double share) const {
  return {std::lerp(open, other.open, share), std::lerp(wide, other.wide, share),
          std::lerp(tongue, other.tongue, share)};
}

std::string Lips::FromFront(int width, int height) const {
  const double corner = 42 + 58 * wide, top = -4 - 30 * open, bottom = 10 + 92 * open;
  const double chin = 160 + 24 * open, bend = corner * (1 - 0.45 * wide), smile = -10 * wide;
  const std::string mouth = Join("d='M", -corner, smile, "C", -bend, top, bend, top, corner, smile,
                                 "C", bend, bottom, -bend, bottom, -corner, smile, "Z'");
  return Framed(
      width, height,
      Join("<rect x='-240' y='-220' width='480' height='330' rx='120' fill='#f08a2c'/>",
           "<rect x='-70' y='100' width='140' height='140' fill='#f3b98f'/>",
           "<path fill='#ffd2ae' d='M-185 -210 C-205 40 -110", chin, "0", chin, "C110", chin,
           "205 40 185 -210 Z'/><g fill='#ffa896' opacity='0.6'>",
           "<ellipse cx='-128' cy='-84' rx='40' ry='28'/><ellipse cx='128' cy='-84' rx='40'",
           "ry='28'/></g><path d='M-30 -112 Q0 -82 30 -112' fill='none' stroke='#e9a67c'",
           "stroke-width='10'/><clipPath id='inside'><path", mouth, "/></clipPath><path", mouth,
           "fill='#f07f84' stroke='#f07f84' stroke-width='34'/><path", mouth,
           "fill='#7a2438' stroke='#c9565f' stroke-width='4'/><g clip-path='url(#inside)'>",
           "<ellipse rx='48' ry='30' fill='#d9566c' transform='translate(0",
           bottom * 0.75 * (1 - tongue) + 8, ")'/><path fill='#fff' d='M-70 -60 H70 V",
           top * 0.75 + std::min(16.0, 120 * open), "H-70 Z'/></g>"));
}

std::string Lips::FromSide(int width, int height) const {
  const double front = 62 + 34 * (1 - wide), corner = 8 - 44 * wide;
  const double top = -4 - 18 * open, bottom = 4 + 62 * open, chin = 140 + 34 * open;
  const std::string lips = Join("M", front, top - 6, "Q", front - 30, top - 8, corner, 0, "Q",
                                front - 44, bottom + 8, front - 10, bottom + 6);
  return Framed(
      width, height,
      Join("<rect x='-170' y='60' width='130' height='200' fill='#f3b98f'/>",
           "<path fill='#7a2438' d='M", front - 6, top - 6, "L", front - 16, bottom + 6, "L-60",
           bottom + 20, "V-40 Z'/><ellipse rx='50' ry='15' fill='#d9566c' transform='translate(",
           front - 74 + 16 * tongue, bottom * (1 - tongue), ")'/><path fill='#fff' d='M-20 -40 H",
           front - 16, "V", top + 16, "H-20 Z'/><path fill='#ffd2ae' d='M-230 -210 H56",
           "C60 -170 124 -130 120 -100 C116 -76 76 -78 64 -70 L", lips.substr(1), "C40",
           bottom + 40, "84", chin, "10", chin, "C-90", chin, "-200 100 -230 0 Z'/><path d='", lips,
           "' fill='none' stroke='#f07f84' stroke-width='20'/>",
           "<ellipse cx='-56' cy='-84' rx='44' ry='30' fill='#ffa896' opacity='0.6'/>",
           "<path fill='#f08a2c' d='M-900 -210 H-110 C-160 -120 -110 40 -160 110 Q-200 150 -900 "
           "110 Z'/>"));
}

}  // namespace film
