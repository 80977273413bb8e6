/*
 * Turns a letter, written as rows of points and arcs, into the members of a tracing exercise. Read
 * makes a path of each row and Evenly spreads points along it. That one path then gives the points
 * to trace, the picture with its dashed arrows and the animation in which stroke follows stroke.
 * Coordinates count in the 512 by 512 units of both slates, with y growing downwards. The order of
 * the rows is the order of writing.
 */
#include "tools/course/Tracing.h"

#include <cmath>
#include <complex>
#include <numbers>
#include <sstream>

namespace course {
namespace {

using Point = std::complex<double>;  // x and y, from the top left
using Path = std::vector<Point>;

constexpr Sheet kSlate{512, 512, 1.75};  // it is shown as large as a board, and not smoothed
// So its edges are drawn soft enough to stay smooth at any size.
constexpr char kSoftEdge[] =
    "<filter id='soft' filterUnits='userSpaceOnUse' x='0' y='0' width='512' height='512'>"
    "<feGaussianBlur stdDeviation='0.7'/></filter><g filter='url(#soft)'>";
// It has the same 512 by 512 units as kSlate, so the same drawn strokes fit both without being
// converted.
constexpr Sheet kSmallSlate{512, 512, 0.25};
constexpr double kRoadGap = 28;
constexpr double kStarGap = 85;
constexpr double kDrawnGap = 6;
// A stroke counts as written well before its last point, which therefore lies beyond its end.
constexpr double kOvershoot = 36;

// "X,Y" is a corner; "X,Y,RX,RY,FROM,TO" an arc around that point, in degrees counter-clockwise.
Path Read(const Outline& row) {
  Path path;
  for (const std::string& piece : Pieces(row.value, " ")) {
    std::vector<double> n;
    for (const std::string& number : Pieces(piece, ",")) {
      if (!(std::istringstream(number) >> n.emplace_back())) row.Fail(number + " is no number");
    }
    if (n.size() != 2 && n.size() != 6) row.Fail(piece + " is neither a point nor an arc");
    if (n.size() == 2) path.emplace_back(n[0], n[1]);
    // An arc becomes 61 points, both ends included. The sine is subtracted because y grows
    // downwards: "256,256,100,100,0,90" starts at 356,256 and climbs to 256,156.
    for (int step = 0; n.size() == 6 && step <= 60; ++step) {
      const double angle = std::lerp(n[4], n[5], step / 60.0) * std::numbers::pi / 180;
      path.emplace_back(n[0] + n[2] * std::cos(angle), n[1] - n[3] * std::sin(angle));
    }
  }
  if (path.size() < 2) row.Fail("a stroke needs two points");
  return path;
}

// Its two ends, and between them points about `gap` apart.
Path Evenly(const Path& path, double gap) {
  std::vector<double> walked{0};
  for (size_t i = 1; i < path.size(); ++i)
    walked.push_back(walked.back() + std::abs(path[i] - path[i - 1]));

  // The gap is stretched or shrunk so that whole steps fill the length: 100 units at a gap of 28
  // make 4 steps of 25. A path shorter than half a gap still keeps its two ends.
  const int steps = std::max<int>(std::lround(walked.back() / gap), 1);
  Path points{path.front()};
  for (size_t step = 1, i = 1; step < size_t(steps); ++step) {
    // Since `at` grows with each step, `i` need not go back. It stops at the first piece that
    // reaches `at`, and that piece began before `at`, so its length is above zero and two equal
    // points in a row cause no division by zero.
    const double at = walked.back() * step / steps;
    while (walked[i] < at) ++i;
    const double share = (at - walked[i - 1]) / (walked[i] - walked[i - 1]);
    points.push_back(path[i - 1] + (path[i] - path[i - 1]) * share);
  }
  points.push_back(path.back());
  return points;
}

Json Texts(const Path& path) {
  Json texts = Json::array();
  for (const Point point : path) {
    texts.push_back(std::to_string(std::lround(point.real())) + "," +
                    std::to_string(std::lround(point.imag())));
  }
  return texts;
}

std::string Line(const Path& path, const std::string& style) {
  std::ostringstream svg;
  svg << "<polyline fill='none' stroke-linecap='round' stroke-linejoin='round' " << style
      << " points='";
  for (const Point point : path) svg << point.real() << "," << point.imag() << " ";
  svg << "'/>";
  return svg.str();
}

}  // namespace

Json TracingMembers(Author& author, const Outline& trace) {
  const std::vector<std::string> cells = Pieces(trace.value, " ");
  if (cells.size() != 2) trace.Fail("a trace is a letter and its colour, \"A #ee5d73\"");
  // Seven characters are asked for: the # and six hexadecimal digits, which the search checks from
  // the second character on.
  if (cells[1].size() != 7 || cells[1][0] != '#' ||
      cells[1].find_first_not_of("0123456789abcdefABCDEF", 1) != std::string::npos)
    trace.Fail(cells[1] + " is no colour such as #ee5d73");
  const Outline& letter = author.source.Get("letter", cells[0], trace);

  // The letter is white, so that the app can dye it. A dashed arrow shows each stroke's way.
  Json members{{"word_color", cells[1]}};
  std::string body, arrows, poses = "animation animation " + std::to_string(letter.children.size());
  int number = 0;
  for (const Outline& row : letter.children) {
    // Everything below samples this fine path again. Evenly keeps the two ends but not the corners
    // between them, so the small gap is what keeps the shape.
    const Path path = Evenly(Read(row), kDrawnGap);
    // The direction of the last short piece, with length 1. Evenly returns at least two points, so
    // there is a last but one.
    const Point end = path.back(), way = std::polar(1.0, std::arg(end - path.end()[-2]));
    Path road = Evenly(path, kRoadGap);
    road.push_back(end + way * kOvershoot);
    members["write_points"].push_back(Texts(road));
    members["trigger_points"].push_back(Texts(Evenly(path, kStarGap)));

    // The drawing's id and the line of poses must carry the same name, or the animation would not
    // find its stroke.
    const std::string part = "stroke" + std::to_string(number);
    body += Line(path, "id='" + part + "' stroke='#fff' stroke-width='60'");
    // Multiplying by `way` turns the two barbs with the stroke: for one that ends rightwards they
    // lie 12 units behind the tip, 12 below and 12 above it.
    arrows += Line(path, "stroke='#dde3e8' stroke-width='5' stroke-dasharray='9 13'") +
              Line({end + way * Point(-12, 12), end, end + way * Point(-12, -12)},
                   "stroke='#dde3e8' stroke-width='5'");
    // Stroke 0 goes from alpha 0 at second 0 to alpha 1 at second 1, stroke 1 does so from second
    // 1 to 2. The animation therefore lasts as many seconds as there are strokes.
    poses += "\n  " + part + " alpha " + std::to_string(number) + ": 0; " +
             std::to_string(number + 1) + ": 1";
    ++number;
  }

  const std::string title = "writing " + cells[0];
  const std::string written =
      author.workshop.Skeleton(title, Painter::Picture(kSmallSlate, body), poses + "\n", letter);
  // The "</g>" closes the group that kSoftEdge opens. The arrows come after it, so they lie over
  // the letter and are not blurred.
  members.update({{"write_sequence_bg",
                   author.Picture(title, kSlate, kSoftEdge + body + "</g>" + arrows, letter)},
                  {"write_sequence_json", written + ".json"},
                  {"write_sequence_atlas", written + ".atlas"},
                  {"write_sequence_png", written + ".png"}});
  return members;
}

}  // namespace course
