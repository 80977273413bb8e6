/*
 * Moves the parts of a drawing like a jointed doll. The constructor reads the drawing and its key
 * poses; Draw then has Strike set a pose for every part from the time and the mood, and paints the
 * layers in their order with the help of PlaceOf and Shows. These two read what Strike has left in
 * poses_, so it has to come first.
 */
#include "tools/film/Puppet.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

#include "tools/film/Paint.h"

namespace film {
namespace {

constexpr double kLifeSeconds = 2.4;
constexpr double kGaze = 0.011;    // of its size
constexpr double kTalking = 0.25;  // so loud, a mouth is open that has a drawing for it

// What turns only while it goes.
bool Rolls(const std::string& part) { return part.starts_with("wheel") || part == "rod"; }

}  // namespace

Puppet::Puppet(const Script::Actor& actor)
    : drawing_(skeleton::Drawing::OfText(actor.drawing)),
      life_{.length = kLifeSeconds},
      poses_(drawing_.parts.size()),
      eyes_(Find("eyes")),
      pupils_(Find("pupils")),
      mouth_(Find("mouth")) {
  // Each line holds a part, a property and its keys. Those for the mouth are left out, since the
  // loudness moves it.
  std::istringstream lines(actor.life);
  for (std::string part, property, keys; lines >> part >> property && std::getline(lines, keys);) {
    if (part != "mouth") life_.AddKeys(drawing_, part, property, keys);
  }
}

int Puppet::Find(const std::string& name) const {
  const auto part = std::ranges::find(drawing_.parts, name, &skeleton::Drawing::Part::name);
  return part == drawing_.parts.end() ? -1 : static_cast<int>(part - drawing_.parts.begin());
}

void Puppet::Strike(double time, const Mood& mood) {
  // Every pose starts afresh, so nothing adds up from frame to frame.
  for (size_t index = 0; index < poses_.size(); ++index) {
    const skeleton::Drawing::Part& part = drawing_.parts[index];
    poses_[index] = {.shown = !part.hidden && part.name != "shadow"};  // that stays on the ground
  }

  for (const skeleton::Animation::Line& line : life_.lines) {
    // Wheels and rods run on the seconds gone and so halt when the figure does. At a clock of 6.0
    // the loop is at 1.2 of 2.4, a share of 0.5.
    const double clock = Rolls(drawing_.parts[line.part].name) ? mood.gone : time;
    const std::vector<double> values = line.At(std::fmod(clock, kLifeSeconds) / kLifeSeconds);
    Pose& pose = poses_[line.part];
    if (line.property == "move") pose.move = {values[0], values[1]};
    if (line.property == "scale") pose.scale = {values[0], values[1]};
    if (line.property == "rotate") pose.angle = values[0] * std::numbers::pi / 180;
    if (line.property == "show") pose.shown = values[0] > 0;
  }

  if (pupils_ >= 0) poses_[pupils_].move.x += mood.gaze * kGaze * Size();
  if (mouth_ >= 0)
    poses_[mouth_].scale *= glm::dvec2(1 - 0.08 * mood.loudness, 1 + 0.5 * mood.loudness);
  // The mascot has other eyes and another mouth in place of his own.
  const auto swap = [this](const std::string& usual, const std::string& other, bool swapped) {
    const int from = Find(usual), to = Find(other);
    // Only a drawing that has both parts, the other one hidden from the start, is meant.
    if (from < 0 || to < 0 || !drawing_.parts[to].hidden) return;
    poses_[from].shown = !swapped;
    poses_[to].shown = swapped;
  };
  swap("eyes", "eyes-closed", eyes_ >= 0 && !poses_[eyes_].shown);
  swap("mouth-smile", "mouth-open", mood.loudness > kTalking);
}

cairo_matrix_t Puppet::PlaceOf(int part) const {
  const glm::dvec2 pivot = drawing_.parts[part].pivot;
  const Pose& pose = poses_[part];
  cairo_matrix_t place;
  // Cairo applies the last of these steps first: the pivot goes to the origin, the part is scaled
  // and turned, then put back and moved. As y points down, a move up and a turn counter-clockwise
  // change their signs.
  cairo_matrix_init_translate(&place, pivot.x + pose.move.x, pivot.y - pose.move.y);
  cairo_matrix_rotate(&place, -pose.angle);
  cairo_matrix_scale(&place, pose.scale.x, pose.scale.y);
  cairo_matrix_translate(&place, -pivot.x, -pivot.y);
  if (const int parent = drawing_.parts[part].parent; parent >= 0) {
    const cairo_matrix_t around = PlaceOf(parent);
    // First its own motion, then its parent's, and so on up to the root.
    cairo_matrix_multiply(&place, &place, &around);
  }
  return place;
}

// A part is hidden along with whatever it lies in; -1 ends the climb.
bool Puppet::Shows(int part) const {
  return part < 0 || (poses_[part].shown && Shows(drawing_.parts[part].around));
}

void Puppet::Draw(cairo_t* pen, double time, const Mood& mood) {
  Strike(time, mood);
  for (skeleton::Drawing::Layer& layer : drawing_.layers) {
    if (!Shows(layer.part)) continue;
    cairo_save(pen);
    const cairo_matrix_t place = PlaceOf(layer.part);
    cairo_transform(pen, &place);
    Paint(pen, layer.picture, layer.corner.x, layer.corner.y);
    cairo_restore(pen);
  }
}

}  // namespace film
