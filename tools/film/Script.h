#pragma once

#include <string>
#include <vector>

namespace film {

// Times are seconds from the start; places are pixels from the top left.
struct Script {
  static Script Read(const std::string& file);

  struct Stop {
    double time, x, y;  // of the feet
  };

  // Something that is seen for a while. Later ones are drawn over earlier ones.
  struct Actor {
    enum class Role { Scenery, Walker, Flier, Title, LipsFromFront, LipsFromSide };

    Role role;
    double from, until;
    std::string drawing;  // SVG
    std::string life;     // key poses of its parts, over and over
    std::vector<Stop> way;
  };

  struct Line {
    double from, until;  // a computer's voice that needs longer speaks faster
    std::string text, speaker;
    bool slow;
    int actor;  // who is seen to speak it, or -1
  };

  int width, height;
  double seconds;
  std::string music;  // a sound's recipe; empty if there is none, or a recording in its place
  std::vector<Actor> actors;
  std::vector<Line> lines;
};

}  // namespace film
