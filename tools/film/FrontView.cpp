#include <algorithm>

#include "tools/film/Face.h"
#include "tools/film/Lips.h"

namespace film {
namespace {

constexpr double kMiddle = 256;

// The opening, or a line around it at the distance of the lips.
std::string Ring(const FrontView& face, double above = 0, double below = 0, double beside = 0) {
  const double left = kMiddle - face.halfWidth - beside, right = 2 * kMiddle - left;
  const double grown = 1 + beside / face.halfWidth;
  const double top = face.top - above, bottom = face.bottom + below, y = face.corners;
  const double high = y - face.roundTop - above * 0.55, low = y + face.roundBottom + below * 0.55;
  const double up = face.flatTop * grown, down = face.flatBottom * grown;
  return Join("M", left, y, "C", left, high, kMiddle - up, top, kMiddle, top, "C", kMiddle + up,
              top, right, high, right, y, "C", right, low, kMiddle + down, bottom, kMiddle, bottom,
              "C", kMiddle - down, bottom, left, low, left, y, "Z");
}

std::string Tongue(const FrontView& face) {
  const double foot = face.tongueFoot, back = face.tongueBack, top = face.tongueTop;
  return Join("M", kMiddle - foot, 400, "C", kMiddle - foot, top + 24, kMiddle - back - 6, top,
              kMiddle - back * 0.5, top, "Q", kMiddle, top + 4, kMiddle + back * 0.5, top, "C",
              kMiddle + back + 6, top, kMiddle + foot, top + 24, kMiddle + foot, 400, "Z");
}

// The upper teeth on the lower lip.
std::string Bite(const FrontView& face) {
  const double gum = face.top + 6, edge = face.upperTeeth + face.bite;
  return Join(
      "<path fill='#fff' opacity='", std::min(1.0, face.bite / 4), "' d='M208", gum, "V", edge - 10,
      "q0 7 8 7h8q8 0 8-6q0 9 8 9h8q8 0 8-7q0 7 8 7h8q8 0 8-9q0 6 8 6h8q8 0 8-7V", gum, "Z'/>");
}

std::string Tip(const FrontView& face) {
  const double root = face.upperTeeth, end = root + face.tip;
  return Join("<g opacity='", std::min(1.0, face.tip / 10), "'><path fill='", kTongue, "' d='M216",
              root - 2, "Q256", root + 2, "296", root - 2, "C302", end, "282", end, "256", end,
              "S210", end, "216", root - 2, "Z'/><path stroke='#ec6a7f' stroke-width='4' d='M256",
              root + 3, "V", root + face.tip * 0.55, "'/></g>");
}

}  // namespace

std::string FrontView::Draw(int width, int height) const {
  const double jaw = 404 + chin, drop = chin;
  const std::string opening = Ring(*this);
  const std::string lips = Ring(*this, upperLip, lowerLip, (upperLip + lowerLip) * 0.4);
  return Framed(
      width, height, -144,
      Join("<ellipse fill='#f08a3c' cx='256' cy='-98' rx='66' ry='55'/><path fill='none' "
           "stroke='#d9722c' stroke-width='8' d='M222-112Q256-136 290-112'/><path fill='none' "
           "stroke='#0accce' stroke-width='18' d='M214-78Q256-64 298-78'/>",
           "<path fill='#d9722c' d='M256-18C90-18 40 72 40 182C40 242 4 282 10 346C16 412 80 444 "
           "128 422C170 402 164 362 160 332H352C348 362 342 402 384 422C432 444 496 412 502 "
           "346C508 282 472 242 472 182C472 72 422-18 256-18Z'/>",
           "<path fill='#f3b98f' d='M198 370H314V512H198ZM72 148C26 142 22 220 70 222ZM440 "
           "148C486 142 490 220 442 222Z'/>",
           "<path fill='#ff6b7d' d='M40 512Q100 452 200 448L256 490L312 448Q412 452 472 512Z'/>",
           "<path fill='#fff' d='M192 438Q150 446 156 476Q200 498 256 484Q312 498 356 476Q362 446 "
           "320 438Q290 466 256 468Q222 466 192 438Z'/>",
           // The mouth's inside shows through a hole in the face.
           "<path fill='", kDark, "' d='M170 250H342L322 390H190Z'/><path fill='", kTongue, "' d='",
           Tongue(*this), "'/><path fill='#fff' d='M196 386L176", lowerTeeth - 9, "Q256",
           lowerTeeth + 9, "336", lowerTeeth - 9, "L316 386ZM160 250H352V", upperTeeth - 10, "Q256",
           upperTeeth + 10, "160", upperTeeth - 10, "Z'/><path fill-rule='evenodd' fill='", kSkin,
           "' d='M62 172C62 42 140-18 256-18S450 42 450 172C462", 300 + drop * 0.5, "372", jaw,
           "256", jaw, "S50", 300 + drop * 0.5, "62 172Z", Ring(*this, 3, 3, 3), "'/><path fill='",
           kShade, "' d='M62 222C70", 330 + drop * 0.6, "150", jaw, "256", jaw, "S442",
           330 + drop * 0.6, "450 222C430", 324 + drop * 0.6, "348", jaw - 18, "256", jaw - 18,
           "S82", 324 + drop * 0.6, "62 222Z'/><path fill-rule='evenodd' fill='", kLip, "' d='",
           lips, opening, "'/><path fill='none' stroke='#c04a62' stroke-width='3' d='", opening,
           "'/>", Bite(*this), Tip(*this),
           "<path fill='#f08a3c' d='M52 186C30 52 120-58 256-58S482 52 460 186C452 102 390 32 "
           "304-6C240 48 84 62 52 186Z'/>",
           "<g fill='#ff8694' opacity='0.6'><ellipse rx='36' ry='24' cx='", 122 - cheekOut,
           "' cy='", 238 - cheekUp, "'/><ellipse rx='36' ry='24' cx='", 390 + cheekOut, "' cy='",
           238 - cheekUp, "'/></g>",
           "<g fill='#fff'><circle cx='174' cy='136' r='39'/><circle cx='338' cy='136' r='39'/>"
           "<g fill='#3a2f55'><circle cx='176' cy='138' r='28'/><circle cx='336' cy='138' r='28'/>"
           "</g><circle cx='185' cy='128' r='9.5'/><circle cx='345' cy='128' r='9.5'/>"
           "<circle cx='167' cy='149' r='4.5'/><circle cx='327' cy='149' r='4.5'/></g>"
           "<g fill='none' stroke='#6a50b8' stroke-width='10'><circle cx='172' cy='136' r='58'/>"
           "<circle cx='340' cy='136' r='58'/><path d='M229 128Q256 112 283 128M115 128L72 "
           "120M397 128L440 120'/></g><ellipse cx='256' cy='210' rx='20' ry='15' fill='#f3a583'/>"
           "<g fill='#0accce'><circle cx='46' cy='234' r='13'/><circle cx='466' cy='234' r='13'/>"
           "</g>"));
}

}  // namespace film
