#pragma once

#include <cairo.h>

#include <string>
#include <vector>

#include "tools/film/Script.h"
#include "tools/skeleton/Poses.h"

namespace film {

// An actor whose parts are never still, and whose face heeds what is said.
class Puppet {
 public:
  explicit Puppet(const Script::Actor& actor);

  struct Mood {
    double loudness = 0;  // of what it says, 0..1
    double gaze = 0;      // -1..1, to whom it looks: left or right
    double gone = 0;      // the seconds that it has been going so far
  };
  // On its square sheet.
  void Draw(cairo_t* pen, double time, const Mood& mood);

  double Size() const { return drawing_.size.y; }
  bool IsCreature() const { return eyes_ >= 0; }

 private:
  struct Pose {
    glm::dvec2 move{0}, scale{1};
    double angle = 0;  // counter-clockwise
    bool shown = true;
  };
  int Find(const std::string& name) const;  // -1 if it has no such part
  void Strike(double time, const Mood& mood);
  cairo_matrix_t PlaceOf(int part) const;
  bool Shows(int part) const;

  skeleton::Drawing drawing_;
  skeleton::Animation life_;
  std::vector<Pose> poses_;  // of each part
  const int eyes_, pupils_, mouth_;
};

}  // namespace film
