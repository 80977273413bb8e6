/*
 * Draws the face from the front as SVG, from the numbers of one FrontView. Draw lays the parts
 * over each other from back to front, and the helpers give the outlines or elements that change
 * with the mouth. All of them measure in the units of the frame and mirror their shapes about the
 * same middle line.
 */
#include <algorithm>

#include "tools/film/Face.h"
#include "tools/film/Lips.h"

namespace film {
namespace {

// Also the middle of the frame, which Draw starts at 66: 66 + 380 / 2 = 256.
constexpr double kMiddle = 256;

// The opening, or a line around it at the distance of the lips.
std::string Ring(const FrontView& face, double above = 0, double below = 0, double beside = 0) {
  // A half width of 62 puts the corners at 194 and 318.
  const double left = kMiddle - face.halfWidth - beside, right = 2 * kMiddle - left;
  // The flat parts grow in proportion to the width, so the outer line keeps the form of the inner
  // one: 8 units beside a half width of 62 stretch a flat part of 30 to about 34. The half width
  // must not be 0.
  const double grown = 1 + beside / face.halfWidth;
  const double top = face.top - above, bottom = face.bottom + below, y = face.corners;
  const double high = y - face.roundTop - above * 0.55, low = y + face.roundBottom + below * 0.55;
  const double up = face.flatTop * grown, down = face.flatBottom * grown;
  return Join("M", left, y, "C", left, high, kMiddle - up, top, kMiddle, top, "C", kMiddle + up,
              top, right, high, right, y, "C", right, low, kMiddle + down, bottom, kMiddle, bottom,
              "C", kMiddle - down, bottom, left, low, left, y, "Z");
}

// Its foot at 400 is hidden by the face, and how much shows depends on the opening. At rest its
// top is at 350, below the lower edge at 288; for "t" it is at 284, inside an opening from 266 to
// 320.
std::string Tongue(const FrontView& face) {
  const double foot = face.tongueFoot, back = face.tongueBack, top = face.tongueTop;
  return Join("M", kMiddle - foot, 400, "C", kMiddle - foot, top + 24, kMiddle - back - 6, top,
              kMiddle - back * 0.5, top, "Q", kMiddle, top + 4, kMiddle + back * 0.5, top, "C",
              kMiddle + back + 6, top, kMiddle + foot, top + 24, kMiddle + foot, 400, "Z");
}

// The upper teeth on the lower lip.
std::string Bite(const FrontView& face) {
  // Four teeth of 24 units, from 208 to 304. They fade in as the bite grows: 2 gives half opacity,
  // 4 or more full, and 0 leaves them invisible.
  const double gum = face.top + 6, edge = face.upperTeeth + face.bite;
  return Join(
      "<path fill='#fff' opacity='", std::min(1.0, face.bite / 4), "' d='M208", gum, "V", edge - 10,
      "q0 7 8 7h8q8 0 8-6q0 9 8 9h8q8 0 8-7q0 7 8 7h8q8 0 8-9q0 6 8 6h8q8 0 8-7V", gum, "Z'/>");
}

// For "th" it runs from the teeth at 290 down to 330, past the opening's edge at 320. It is fully
// opaque from a length of 10.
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
  // The order of the parts matters. The hole in the skin is 3 units larger than the opening, and
  // the lips, painted later, cover that rim; even-odd filling leaves their own middle open. Bite
  // and Tip follow the lips because they lie on them.
  return Framed(
      width, height, 66,
      Join("<path fill='url(#behind)' d='M256-28C90-28 26 72 34 190C36 236 56 250 36 292C4 336 2 "
           "392 50 416C92 436 146 424 150 380H362C366 424 420 436 462 416C510 392 508 336 476 "
           "292C456 250 476 236 478 190C486 72 422-28 256-28Z'/>",
           "<path fill='#eea67d' d='M198 370H314V512H198Z'/>",
           "<path fill='#ff7586' d='M40 512Q100 452 200 448L256 490L312 448Q412 452 472 512Z'/>",
           "<path fill='#fff' d='M192 434Q150 440 156 476Q200 498 256 484Q312 498 356 476Q362 440 "
           "320 434Q290 462 256 464Q222 462 192 434Z'/>",
           // The mouth's inside shows through a hole in the face.
           "<path fill='", kDark, "' d='M160 250H352V330L322 390H190Z'/><path fill='", kTongue,
           "' d='", Tongue(*this), "'/><path fill='#fff' d='M196 386L176", lowerTeeth - 9, "Q256",
           lowerTeeth + 9, "336", lowerTeeth - 9, "L316 386ZM160 250H352V", upperTeeth - 10, "Q256",
           upperTeeth + 10, "160", upperTeeth - 10, "Z'/><path fill-rule='evenodd' fill='", kSkin,
           "' d='M62 172C62 42 140-18 256-18S450 42 450 172C462", 300 + drop * 0.5, "372", jaw,
           "256", jaw, "S50", 300 + drop * 0.5, "62 172Z", Ring(*this, 3, 3, 3), "'/><path fill='",
           kShade, "' d='M62 222C70", 330 + drop * 0.6, "150", jaw, "256", jaw, "S442",
           330 + drop * 0.6, "450 222C430", 324 + drop * 0.6, "348", jaw - 18, "256", jaw - 18,
           "S82", 324 + drop * 0.6, "62 222Z'/><path fill-rule='evenodd' fill='", kLip, "' d='",
           lips, opening, "'/><path fill='none' stroke='#c04a62' stroke-width='3' d='", opening,
           "'/>", Bite(*this), Tip(*this), "<g fill='url(#blush)'><ellipse rx='56' ry='44' cx='",
           116 - cheekOut, "' cy='", 240 - cheekUp, "'/><ellipse rx='56' ry='44' cx='",
           396 + cheekOut, "' cy='", 240 - cheekUp, "'/></g>",
           // Her glasses, and her nose.
           "<g fill='none' stroke='#5b4aa6' stroke-width='8'><circle cx='172' cy='138' r='60'/>"
           "<circle cx='340' cy='138' r='60'/></g><ellipse cx='256' cy='212' rx='21' ry='15' "
           "fill='#f29c7c'/>"
           "<ellipse cx='251' cy='207' rx='9' ry='5' fill='#ffd9c4' opacity='.8'/>"));
}

}  // namespace film
