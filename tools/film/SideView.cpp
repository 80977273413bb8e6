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
std::string Smooth(const Line& line, Kind kind) {
  const int count = std::ssize(line);
  const bool closed = kind == Kind::Closed;
  const auto at = [&](int i) {
    return line[closed ? (i + count) % count : std::clamp(i, 0, count - 1)];
  };
  std::string path = kind == Kind::GoesOn ? "" : Join("M", line[0].x, line[0].y);
  for (int i = 0; i < (closed ? count : count - 1); ++i) {
    const Point a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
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
    const double far = std::hypot(next[0] - last[0], next[1] - last[1]) / kThickness[i];
    x = (next[1] - last[1]) / far;
    y = -(next[0] - last[0]) / far;
    flesh.push_back({spine[i][0] + x, spine[i][1] + y});
  }
  const auto &root = spine[0], &front = spine[3], &tip = spine[4];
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
      point.x -= jaw * share * 0.3;
      point.y += jaw * share;
    }
    return line;
  };

  const double kx = cornerX, ky = cornerY, ux = upperX, uy = upperY, lx = lowerX, ly = lowerY;
  const double above = ux - kx, below = lx - kx, drop = ly - ky;
  const double wide = std::min(1.0, (ly - uy) / 26);
  const Point near{lx - below * 0.4, ly + lowerSag};
  const Point far{kx + 3 + (below * 0.3 - 3) * (1 - wide),
                  ky + drop * 0.62 * wide + lowerSag * (1 - 0.4 * wide)};
  const std::string mouth = Join("M", kx, ky);
  const std::string toFront =
      Join("C", kx + above * 0.3, ky + upperSag, ux - above * 0.4, uy + upperSag, ux, uy);
  const std::string andBack = Join("C", near.x, near.y, far.x, far.y, kx, ky);
  const std::string upperLipLine =
      Join("M", kx - 3, ky - 4, "C", kx + above * 0.35, ky + upperSag - 10, ux - 30, uy - upperLip,
           ux - 8, uy - upperLip, "C", ux + 4, uy - upperLip, ux + 9, uy - 1, ux, uy + 1, "C",
           ux - above * 0.4, uy + upperSag, kx + above * 0.3, ky + upperSag, kx, ky, "Z");
  const std::string lowerLipLine =
      Join("M", lx, ly, "C", lx + 10, ly + 1, lx + 6, ly + lowerLip, lx - 7, ly + lowerLip, "C",
           near.x - 4, near.y + lowerLip, far.x - 9, far.y + 7, kx - 3, ky - 4, "L", kx, ky, "C",
           far.x, far.y, near.x, near.y, lx, ly, "Z");

  const Line chin = Joined(turned(1, {{390, 328}, {387, 354}, {362, 384}, {314, 396}}),
                           turned(0.75, {{264, 384}}), turned(0.4, {{212, 346}}));
  const Line shade = Joined(Line{{170, 280}}, turned(0.4, {{222, 334}}), turned(0.75, {{268, 368}}),
                            turned(1, {{314, 383}, {352, 379}, {377, 366}}), Line{chin[1]});
  // The lips are part of its outline.
  const Line profile = Joined(Line{{416, 224},
                                   {403, 238},
                                   {ux - 2, uy - upperLip + 2},
                                   {ux + 5, uy - 4},
                                   {ux - 2, uy},
                                   {lx - 2, ly},
                                   {lx + 5, ly + lowerLip * 0.45},
                                   {lx - 4, ly + lowerLip}},
                              chin, Line{{170, 280}});
  const std::string face = Join(
      "M100 20H374C396 40 412 70 408 104C406 128 397 140 399 156C402 172 419 176 430 185C444 197 "
      "440 222 416 224",
      Smooth(profile, Kind::GoesOn), "L100 200Z");
  const Line jawLine = Joined(Line(chin.begin() + 1, chin.end()), Line{{170, 280}});
  const std::string tongueLine = Tongue(tongue);
  const double tooth = 374 - jaw * 0.3;

  return Framed(
      width, height, -185,
      Join(
          "<ellipse fill='#f08a3c' cx='186' cy='-98' rx='66' ry='55'/><path fill='none' "
          "stroke='#d9722c' stroke-width='8' d='M152-112Q186-136 220-112'/><path fill='none' "
          "stroke='#0accce' stroke-width='18' d='M146-78Q186-64 226-78'/>",
          "<path fill='#d9722c' d='M100 60C20 120-22 230-14 330C-10 400 60 434 110 424C170 410 206 "
          "370 200 302V60Z'/>",
          "<path fill='#f3b98f' d='M150 300H290V512H140Z'/><path fill='#ff6b7d' d='M20 512Q70 452 "
          "130 450H290Q350 456 390 512Z'/><path fill='#fff' d='M132 440Q102 460 116 486Q216 506 "
          "312 484Q320 454 286 440Q212 476 132 440Z'/>",
          "<clipPath id='face'><path d='", face, "'/></clipPath><path fill='", kSkin, "' d='", face,
          "'/><path fill='", kShade, "' d='", Smooth(jawLine, Kind::Open),
          Smooth(shade, Kind::GoesOn),
          "Z'/><ellipse cx='280' cy='213' rx='32' ry='18' fill='#ff8694' opacity='0.6'/>",
          "<clipPath id='open'><path d='", mouth, toFront, "L", ux + 40, uy - 9, lx + 40, ly + 20,
          lx + 5, ly + 5, lx, ly, andBack, "Z'/></clipPath><path clip-path='url(#face)' fill='",
          kLip, "' d='", lowerLipLine, "'/><path clip-path='url(#face)' fill='", kDark, "' d='",
          mouth, toFront, "Q", (ux + lx) / 2 - 5, (uy + ly) / 2, lx, ly, andBack,
          "Z'/><path fill='none' stroke='#c04a62' stroke-width='3' d='M", lx, ly, andBack,
          "'/><g clip-path='url(#open)'><path fill='#fff' d='M320 250H390V292L320 282Z'/>"
          "<path fill='",
          kTongue, "' stroke='#ec6a7f' stroke-width='4' d='", tongueLine,
          "'/><path fill='#fff' stroke='#ecc3b4' stroke-width='2' d='M373 256H391V289Q391 297 384 "
          "297Q376 297 374 286ZM",
          tooth, lowerTeeth + 24, "L", tooth + 2, lowerTeeth + 8, "Q", tooth + 3, lowerTeeth,
          tooth + 10, lowerTeeth, "Q", tooth + 17, lowerTeeth, tooth + 17, lowerTeeth + 8, "V",
          lowerTeeth + 24, "Z'/></g><path clip-path='url(#face)' fill='", kLip, "' d='",
          upperLipLine, "'/><path fill='none' stroke='#c04a62' stroke-width='3' d='", mouth,
          toFront, "'/>",
          "<path fill='#f08a3c' d='M378 22C342-36 282-62 214-62C92-62-14 26-14 162C-14 220 4 262 "
          "34 "
          "318C60 378 146 380 178 320C206 272 182 232 182 172C182 142 190 112 222 94C276 66 350 "
          "58 378 22Z'/><path fill='none' stroke='#d9722c' stroke-width='9' d='M142 178C134 228 "
          "152 "
          "266 130 308'/>",
          "<ellipse cx='188' cy='184' rx='26' ry='36' fill='#f3b98f'/><path fill='none' "
          "stroke='#e59a6e' stroke-width='7' d='M180 168Q200 164 198 184Q196 198 184 200'/>"
          "<circle cx='186' cy='234' r='13' fill='#0accce'/>",
          "<ellipse cx='346' cy='136' rx='31' ry='39' fill='#fff'/><ellipse cx='354' cy='138' "
          "rx='21' ry='28' fill='#3a2f55'/><g fill='#fff'><ellipse cx='361' cy='128' rx='7' "
          "ry='9.5'/><circle cx='347' cy='150' r='4'/></g><g fill='none' stroke='#6a50b8' "
          "stroke-width='10'><ellipse cx='346' cy='136' rx='46' ry='58'/><path d='M301 126L204 "
          "146M392 130L402 134'/></g>"));
}

}  // namespace film
