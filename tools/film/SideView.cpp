/*
 * Draws a face from the side as SVG text, with the lips, jaw, tongue and teeth where the numbers
 * of a SideView put them. Draw first lowers the chin with the jaw, then builds the edges of the
 * mouth from a few pieces of path which the lips, the opening and the outline of the face share,
 * and lastly stacks the shapes from back to front. Smooth turns points into curves, and Tongue
 * gives a middle line its thickness.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "tools/film/Face.h"
#include "tools/film/Lips.h"

namespace film {
namespace {

struct Point {
  double x, y;
};
using Line = std::vector<Point>;

// A round line through the points. An open one may go on from where the pen is.
enum class Kind { Open, Closed, GoesOn };
// The line needs at least one point. With GoesOn no start is written, so the pen must already be
// at the first point or the curve sets out from elsewhere.
std::string Smooth(const Line& line, Kind kind) {
  const int count = std::ssize(line);
  const bool closed = kind == Kind::Closed;
  const auto at = [&](int i) {
    // A closed line wraps around, so -1 is its last point; an open one repeats its ends, which
    // have no neighbour.
    return line[closed ? (i + count) % count : std::clamp(i, 0, count - 1)];
  };
  std::string path = kind == Kind::GoesOn ? "" : Join("M", line[0].x, line[0].y);
  for (int i = 0; i < (closed ? count : count - 1); ++i) {
    const Point a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
    // Each curve leaves a point along the direction between its two neighbours, so it joins the
    // next without a corner. For x at 0, 60, 120 and 180, the handles between 60 and 120 lie at 80
    // and 100.
    path += Join("C", b.x + (c.x - a.x) / 6, b.y + (c.y - a.y) / 6, c.x - (d.x - b.x) / 6,
                 c.y - (d.y - b.y) / 6, c.x, c.y);
  }
  return path + (closed ? "Z" : "");
}

Line Joined(Line line, const auto&... more) {
  (line.insert(line.end(), more.begin(), more.end()), ...);
  return line;
}

// The flesh around its middle line.
std::string Tongue(const double (&spine)[5][2]) {
  constexpr double kThickness[] = {18, 21, 22, 19, 11};
  Line flesh;
  double x = 0, y = 0;  // across the line, so far as it is thick
  for (int i = 0; i < 5; ++i) {
    const auto &last = spine[std::max(i - 1, 0)], &next = spine[std::min(i + 1, 4)];
    // Dividing by this makes the step across exactly as long as the thickness: neighbours 40 apart
    // on a level line, at a thickness of 22, give x = 0 and y = -22, which is up. The neighbours
    // must not coincide.
    const double far = std::hypot(next[0] - last[0], next[1] - last[1]) / kThickness[i];
    x = (next[1] - last[1]) / far;
    y = -(next[0] - last[0]) / far;
    flesh.push_back({spine[i][0] + x, spine[i][1] + y});
  }
  const auto &root = spine[0], &front = spine[3], &tip = spine[4];
  // Here x and y still belong to the tip: (-y, x) points forward along the line and rounds it off,
  // and (-x, -y) leads to its underside, from where the outline returns to the root.
  return Smooth(Joined(flesh, Line{{tip[0] - y, tip[1] + x},
                                   {tip[0] - x, tip[1] - y},
                                   {front[0] + 4, std::max(front[1] + 26, tip[1] - y + 3)},
                                   {front[0] + 6, front[1] + 80},
                                   {root[0] + 8, root[1] + 44},
                                   {root[0] - 20, root[1] + 40}}),
                Kind::Closed);
}

}  // namespace

std::string SideView::Draw(int width, int height) const {
  // What hangs on the jaw swings back a little as it drops.
  const auto turned = [this](double share, Line line) {
    for (Point& point : line) {
      // With the jaw at 20 and a share of 0.75, a point goes down by 15 and back by 4.5.
      point.x -= jaw * share * 0.3;
      point.y += jaw * share;
    }
    return line;
  };

  const double kx = cornerX, ky = cornerY, ux = upperX, uy = upperY, lx = lowerX, ly = lowerY;
  const double above = ux - kx, below = lx - kx, drop = ly - ky;
  // How far the mouth is open: a gap of 13 gives 0.5, and from 26 on it stays 1.
  const double wide = std::min(1.0, (ly - uy) / 26);
  const Point near{lx - below * 0.4, ly + lowerSag};
  // As the mouth opens, this handle moves towards the corner and down, so the lower edge drops
  // steeply there and the opening grows round instead of pointed.
  const Point far{kx + 3 + (below * 0.3 - 3) * (1 - wide),
                  ky + drop * 0.62 * wide + lowerSag * (1 - 0.4 * wide)};
  // The four pieces go round the opening: from the corner along the upper lip, down in front, and
  // back along the lower lip. Each begins where the one before ends, so they only fit together in
  // this order.
  const std::string mouth = Join("M", kx, ky);
  const std::string toFront =
      Join("C", kx + above * 0.3, ky + upperSag, ux - above * 0.4, uy + upperSag, ux, uy);
  const std::string opening = Join("Q", (ux + lx) / 2 - 5, (uy + ly) / 2, lx, ly);
  const std::string andBack = Join("C", near.x, near.y, far.x, far.y, kx, ky);
  // In front they reach beyond the face, which cuts them off.
  const std::string upperLipLine =
      Join("M", kx - 3, ky - 4, "C", kx + above * 0.35, ky + upperSag - 10, ux - 30, uy - upperLip,
           ux - 8, uy - upperLip, "H", ux + 20, "V", uy + 1, "H", ux, "C", ux - above * 0.4,
           uy + upperSag, kx + above * 0.3, ky + upperSag, kx, ky, "Z");
  // It ends with andBack in reverse, for the same reason.
  const std::string lowerLipLine =
      Join("M", lx, ly, "H", lx + 20, "V", ly + lowerLip, "H", lx - 7, "C", near.x - 4,
           near.y + lowerLip, far.x - 9, far.y + 7, kx - 3, ky - 4, "L", kx, ky, "C", far.x, far.y,
           near.x, near.y, lx, ly, "Z");

  // The chin is one round, which follows a small hollow below the lip.
  Line chin = Joined(turned(1, {{399, 338}, {399, 358}, {380, 382}, {346, 394}, {306, 395}}),
                     turned(0.75, {{262, 381}}), turned(0.4, {{212, 344}}));
  const double foot = ly + lowerLip;
  // It lies 0.4 of the way down to the chin but at least 5 below the lip. With foot at 340 and the
  // chin at 348 that is 345, and the chin is then pushed down to 359.
  const Point hollow{std::min(lx, chin[0].x + 6) - 8,
                     foot + std::max(5.0, (chin[0].y - foot) * 0.4)};
  chin[0].y = std::max(chin[0].y, hollow.y + 14);  // a wide mouth reaches down to it
  const Line shade = Joined(Line{{170, 280}}, turned(0.4, {{222, 334}}), turned(0.75, {{268, 367}}),
                            turned(1, {{310, 382}, {342, 385}}), Line{chin[2]});
  // Both lips are part of its outline.
  const std::string face = Join(
      "M100 20H374C396 40 412 70 408 104C406 128 397 140 399 156C402 172 419 176 430 185C444 197 "
      "440 222 416 224",
      Smooth({{416, 224}, {405, 238}, {ux - 2, uy - upperLip}}, Kind::GoesOn), "C", ux + 6,
      uy - upperLip, ux + 9, uy - 1, ux, uy, opening, "C", lx + 10, ly, lx + 9, foot - 2, lx - 3,
      foot, Smooth(Joined(Line{{lx - 3, foot}, hollow}, chin, Line{{170, 280}}), Kind::GoesOn),
      "L100 200Z");
  // Begins at chin[2] and ends at 170, 280, where shade starts on its way back to chin[2];
  // together they enclose the shadow under the jaw.
  const Line jawLine = Joined(Line(chin.begin() + 2, chin.end()), Line{{170, 280}});
  const std::string tongueLine = Tongue(tongue);
  // The lower teeth go back as far as the front of the chin does, by 6 at a jaw of 20.
  const double tooth = 374 - jaw * 0.3;

  // What comes later covers what came before, so the order matters: the tongue and teeth lie over
  // the dark of the mouth and the lower lip, and the upper lip over them. They are cut to the clip
  // named open, which goes on in front of the lips, so a tongue put out stays visible there. The
  // hair and the ear come last, over the edge of the face.
  return Framed(
      width, height, 140,
      Join(
          "<path fill='url(#behind)' d='M100 60C20 120-24 230-16 316C-34 372 26 436 100 426C170 "
          "416 210 372 200 302V60Z'/>",
          "<path fill='#eea67d' d='M150 300H290V512H140Z'/><path fill='#ff7586' d='M20 512Q70 452 "
          "130 450H290Q350 456 390 512Z'/><path fill='#fff' d='M132 436Q102 456 116 486Q216 506 "
          "312 484Q320 450 286 436Q212 472 132 436Z'/>",
          "<clipPath id='face'><path d='", face, "'/></clipPath><path fill='", kSkin, "' d='", face,
          "'/><path fill='", kShade, "' d='", Smooth(jawLine, Kind::Open),
          Smooth(shade, Kind::GoesOn),
          "Z'/><ellipse cx='290' cy='232' rx='54' ry='42' fill='url(#blush)'/>",
          "<clipPath id='open'><path d='", mouth, toFront, "L", ux + 40, uy - 9, lx + 40, ly + 20,
          lx + 5, ly + 5, lx, ly, andBack, "Z'/></clipPath><path clip-path='url(#face)' fill='",
          kLip, "' d='", lowerLipLine, "'/><path clip-path='url(#face)' fill='", kDark, "' d='",
          mouth, toFront, opening, andBack,
          "Z'/><path clip-path='url(#face)' fill='none' stroke='#c04a62' stroke-width='3' d='M", lx,
          ly, andBack,
          "'/><g clip-path='url(#open)'>"
          "<path fill='",
          kTongue, "' stroke='#ec6a7f' stroke-width='4' d='", tongueLine,
          // Both rows of teeth, seen from the side, are bands.
          "'/><path fill='#fff' d='M318 250H392V286Q392 295 383 294L334 287Q318 284 318 250ZM",
          tooth - 30, lowerTeeth + 26, "V", lowerTeeth + 10, "Q", tooth - 28, lowerTeeth + 4,
          tooth - 20, lowerTeeth + 3, "L", tooth + 9, lowerTeeth, "Q", tooth + 17, lowerTeeth,
          tooth + 17, lowerTeeth + 8, "V", lowerTeeth + 26,
          "Z'/></g><path clip-path='url(#face)' fill='", kLip, "' d='", upperLipLine,
          "'/><path clip-path='url(#face)' fill='none' stroke='#c04a62' stroke-width='3' d='",
          mouth, toFront, "'/>",
          "<path fill='url(#hair)' d='M384 20C346-40 284-66 214-66C90-66-18 26-18 162C-18 220 2 "
          "262 32 318C58 378 146 380 178 320C206 272 182 232 182 172C182 142 190 112 222 94C276 66 "
          "350 58 384 20Z'/><path fill='none' "
          "stroke='#cc681c' stroke-width='9' opacity='.7' d='M140 178C132 228 150 266 128 308'/>",
          "<ellipse cx='188' cy='184' rx='26' ry='36' fill='url(#skin)'/><path fill='none' "
          "stroke='#e59a6e' stroke-width='7' d='M180 168Q200 164 198 184Q196 198 184 200'/>"
          "<circle cx='186' cy='234' r='13' fill='#0accce'/>"));
}

}  // namespace film
