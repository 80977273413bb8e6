#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/course/Author.h"

namespace course {

// A film that has been ordered from the workshop, with all that a course must know of its times.
struct Film {
  static constexpr Sheet kSheet{960, 540, 1};

  // From the steps below `script`.
  static Film Shoot(Author& author, const Outline& script);
  // A mouth that says the text slowly, from the "front" or the "side".
  static Film OfLips(Author& author, const std::string& view, const std::string& text,
                     const Outline& asker);

  struct Seen {
    Figure figure;
    double arrival;  // it stands still from then on
  };
  struct Point {
    const Outline* step;
    double from, until;
    std::multimap<std::string, Seen> figures;  // who is seen meanwhile, by name
  };

  std::string address;  // without ".mp4" and ".srt"
  std::vector<Point> points;
  std::vector<double> parts;  // where each begins
};

}  // namespace course
