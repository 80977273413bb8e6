/*
 * Puts together the picture for one moment of a film. At goes through the actors in the script's
 * order and Draw sends each on by its role: scenery and lips are painted whole, while a figure
 * gets its place and its size as it comes or goes, and then is painted as a title or moved as a
 * puppet. Drawings and puppets are made when first needed and kept. The lips move on from where
 * the last frame left them, so frames must be asked for in order.
 */
#include "tools/film/Pictures.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "tools/film/Paint.h"

namespace film {
namespace {

using Role = Script::Actor::Role;

constexpr double kPi = std::numbers::pi;
constexpr double kFeet = 30.0 / 32;  // so far down its drawing a figure stands
constexpr double kPopSeconds = 0.35;
constexpr double kPopScale = 0.6;  // smaller, a figure would be a speck and a title a hair
constexpr double kStepSeconds = 0.35;
constexpr double kCaperSeconds = 1.6;
constexpr double kBreath = 0.2;    // after a line, before anybody capers
constexpr double kSpeaksUp = 0.4;  // with a small hop

// From 0 to 1 and a little beyond on the way.
double Pop(double seconds) {
  const double left = std::clamp(seconds / kPopSeconds, 0.0, 1.0) - 1;
  // At first left is -1 and the sum is 1 - 2.7 + 1.7 = 0; it peaks near 1.1 after some 0.2 seconds
  // and rests at 1 once left is 0.
  return 1 + left * left * (2.7 * left + 1.7);
}

struct Place {
  double x, y;
  double stride = 0;  // from -1 to 1 and back while it goes
};

// The way needs at least one stop, and its stops in order of time. Before the first and after the
// last the figure stands still there.
Place PlaceAt(const std::vector<Script::Stop>& way, double time) {
  const auto next = std::ranges::upper_bound(way, time, {}, &Script::Stop::time);
  if (next == way.end()) return {way.back().x, way.back().y};
  const Script::Stop& last = next == way.begin() ? *next : next[-1];
  if (last.x == next->x && last.y == next->y) return {last.x, last.y};
  // The next stop is later than time and the last one is not, so this never divides by zero.
  const double share = (time - last.time) / (next->time - last.time);
  // A whole number of steps brings the stride back to 0 at both stops. A leg of 2 seconds gives
  // 5.71, so 6 steps, each half a wave of the sine.
  const double steps = std::max(1.0, std::round((next->time - last.time) / kStepSeconds));
  return {std::lerp(last.x, next->x, share), std::lerp(last.y, next->y, share),
          std::sin(share * steps * kPi)};
}

// Counts only the legs that lead elsewhere: the clamp gives 0 for a leg still to come and its full
// length once it is over. After a walk from 0 to 2 and a rest until 5, it is 2 all through the
// rest.
double SecondsGone(const std::vector<Script::Stop>& way, double time) {
  double gone = 0;
  for (size_t i = 1; i < way.size(); ++i) {
    if (way[i].x != way[i - 1].x || way[i].y != way[i - 1].y)
      gone += std::clamp(time, way[i - 1].time, way[i].time) - way[i - 1].time;
  }
  return gone;
}

// Smaller while the figure is in the air.
void DrawShadow(cairo_t* pen, double size, double height) {
  cairo_save(pen);
  // The height is in shares of the size: at 0.15 the shadow shrinks to 0.82.
  const double share = 1 - 1.2 * height;
  cairo_scale(pen, size * 0.36 * share, size * 0.05 * share);
  cairo_arc(pen, 0, 0, 1, 0, 2 * kPi);
  cairo_set_source_rgba(pen, 0.11, 0.2, 0.26, 0.14);
  cairo_fill(pen);
  cairo_restore(pen);
}

// Three small rays over the head of one who speaks.
void DrawVoice(cairo_t* pen, double size, double loudness) {
  cairo_set_source_rgb(pen, 1, 0.53, 0.58);
  cairo_set_line_width(pen, size * 0.03);
  cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
  for (const double angle : {-0.45, 0.0, 0.45}) {
    // The rays fan out from a point 0.72 of the size above the feet, and only their outer ends
    // move with the loudness.
    const double near = size * 0.26, far = near + size * 0.1 * loudness;
    cairo_move_to(pen, near * std::sin(angle), -size * 0.72 - near * std::cos(angle));
    cairo_line_to(pen, far * std::sin(angle), -size * 0.72 - far * std::cos(angle));
  }
  cairo_stroke(pen);
}

}  // namespace

// How it stands apart from its place: in shares of its size, and radians.
struct Pictures::Caper {
  double height = 0, lean = 0, stretch = 0;
};

Pictures::Pictures(const Script& script, const Soundtrack& sound)
    : script_(script), sound_(sound), frame_(script.width, script.height) {}

// The frame is used again for the next picture, so a caller has to be done with it before asking
// for another.
const svg::Raster& Pictures::At(double time) {
  cairo_surface_t* surface = SurfaceOn(frame_);
  cairo_t* pen = cairo_create(surface);
  for (int index = 0; index < std::ssize(script_.actors); ++index) {
    const Script::Actor& actor = script_.actors[index];
    // The end is not included, so one who leaves at a cut never shares a frame with one who comes
    // at it.
    if (time < actor.from || time >= actor.until) continue;
    cairo_save(pen);
    Draw(pen, index, time);
    cairo_restore(pen);
  }
  cairo_destroy(pen);
  cairo_surface_destroy(surface);
  return frame_;
}

svg::Raster& Pictures::Drawn(int index) {
  // Looked up first, because the SVG would otherwise be rendered again for every frame.
  if (!drawn_.contains(index))
    drawn_.emplace(index, svg::Raster::OfText(script_.actors[index].drawing, 1));
  return drawn_.at(index);
}

Puppet& Pictures::PuppetOf(int index) {
  // A map leaves its entries where they are, so the puppet that DrawPuppet holds stays valid while
  // CaperOf adds others.
  return puppets_.try_emplace(index, script_.actors[index]).first->second;
}

void Pictures::Draw(cairo_t* pen, int index, double time) {
  const Script::Actor& actor = script_.actors[index];
  if (actor.role == Role::Scenery) {
    // Nothing clears the frame beforehand; this operator replaces all that the last picture left,
    // even where the scenery is transparent.
    cairo_set_operator(pen, CAIRO_OPERATOR_SOURCE);
    Paint(pen, Drawn(index));
  } else if (actor.role == Role::LipsFromFront || actor.role == Role::LipsFromSide) {
    const std::optional<Soundtrack::Sound> sound = sound_.SoundAt(index, time + 0.04);
    // Without a sound the lips head for silence. They do so from their present shape, so drawing
    // the same moment twice may give two pictures.
    lips_ = lips_.Towards(sound ? Lips::Of(sound->phoneme, sound->share) : Lips::Silent(), 0.7);
    const int width = script_.width, height = script_.height;
    svg::Raster face =
        svg::Raster::OfText(actor.role == Role::LipsFromFront ? lips_.front.Draw(width, height)
                                                              : lips_.side.Draw(width, height),
                            1);
    Paint(pen, face);
  } else {
    DrawFigure(pen, index, time);
  }
}

void Pictures::DrawFigure(cairo_t* pen, int index, double time) {
  const Script::Actor& actor = script_.actors[index];
  // Those who come or go with a cut need no entrance of their own.
  const auto isCut = [this](double moment) {
    // The times have to be exactly equal: scenery that begins a hair later makes no cut.
    return moment >= script_.seconds || std::ranges::any_of(script_.actors, [=](const auto& other) {
             return other.role == Role::Scenery && other.from == moment;
           });
  };
  // Entrance and exit are multiplied, so a short stay may have both at once and never reach full
  // size.
  const double grown = (isCut(actor.from) ? 1 : Pop(time - actor.from)) *
                       (isCut(actor.until) ? 1 : Pop(actor.until - time));
  if (grown < 0.02) return;
  const bool fades = grown < 0.9;
  // The figure is put together in a group first, so that its overlapping parts fade as one and
  // don't show through each other.
  if (fades) cairo_push_group(pen);

  const Place place = PlaceAt(actor.way, time);
  cairo_translate(pen, place.x, place.y);
  const double scale = std::lerp(kPopScale, 1, grown);
  cairo_scale(pen, scale, scale);
  if (actor.role == Role::Title) {
    svg::Raster& drawing = Drawn(index);
    Paint(pen, drawing, -drawing.width / 2, -std::round(drawing.height * kFeet));
  } else {
    DrawPuppet(pen, index, time);
  }
  if (!fades) return;
  // This also brings back the pen as it was before the group, without the place and scale. With
  // grown at 0.45 the figure is painted half transparent, at 0.78 of its size.
  cairo_pop_group_to_source(pen);
  cairo_paint_with_alpha(pen, grown / 0.9);
}

void Pictures::DrawPuppet(cairo_t* pen, int index, double time) {
  const Script::Actor& actor = script_.actors[index];
  Puppet& puppet = PuppetOf(index);
  const double size = puppet.Size(), loudness = sound_.Loudness(index, time);
  const double stress = StressOf(index, time), stride = PlaceAt(actor.way, time).stride;
  const Caper caper = CaperOf(index, time);
  if (actor.role == Role::Walker) {
    const double height = caper.height + std::abs(stride) * 0.1;
    // Drawn before the pen is lifted and turned, so the shadow stays flat on the ground.
    DrawShadow(pen, size, height);
    cairo_translate(pen, 0, -height * size);
    cairo_rotate(pen, caper.lean + stride * 0.06 + stress * 0.03 * std::sin(time * 7));
    // What it gains in height it loses by half in width: a stretch of 0.06 makes it 1.06 high and
    // 0.97 wide.
    const double stretch = caper.stretch + 0.06 * stress;
    cairo_scale(pen, 1 - stretch / 2, 1 + stretch);
  } else {
    // The index shifts the waves, so that fliers don't sway in step. A flier has no shadow and
    // takes only height and lean from a caper.
    const double drift = std::sin(time * 1.1 + index * 2.3),
                 breath = std::sin(time * 2.4 + index * 1.7);
    cairo_translate(pen, drift * 0.07 * size,
                    (breath * 0.06 - stress * 0.04 - caper.height) * size);
    cairo_rotate(pen, caper.lean + stride * 0.08 + drift * 0.05);
  }

  cairo_save(pen);
  // Moves the sheet so that its feet lie on the pen's origin: at a size of 320 they are 300 down.
  cairo_translate(pen, -size / 2, -std::round(size * kFeet));
  puppet.Draw(pen, time + index * 0.9,
              {loudness, GazeOf(index, time), SecondsGone(actor.way, time)});
  cairo_restore(pen);
  if (loudness > 0.1) DrawVoice(pen, size, loudness);
}

// The body follows the voice more softly than the mouth does: near by, it would jerk.
double Pictures::StressOf(int index, double time) const {
  double sum = 0;
  // Loudness listens to 0.05 seconds from each moment, so the five join up without a gap. Where a
  // line begins or ends, some of them are 0 and the stress swells or sinks gradually.
  for (const double away : {-0.1, -0.05, 0.0, 0.05, 0.1})
    sum += sound_.Loudness(index, time + away);
  return sum / 5;
}

// It looks at who speaks, or else at the child.
double Pictures::GazeOf(int index, double time) const {
  for (const Script::Line& line : script_.lines) {
    if (time < line.from || time >= line.until || line.actor < 0 || line.actor == index) continue;
    const double way = PlaceAt(script_.actors[line.actor].way, time).x -
                       PlaceAt(script_.actors[index].way, time).x;
    // From 100 pixels away the eyes turn as far as they can; a speaker 40 to the right gives 0.4.
    // If several speak, the script's first counts.
    return std::clamp(way / 100, -1.0, 1.0);
  }
  return 0;
}

// What it does with all of itself: whoever speaks up hops a little, and in a long silence the
// creatures take turns to hop, to rock and to bow.
Pictures::Caper Pictures::CaperOf(int index, double time) {
  double from = 0, until = script_.seconds;  // of the silence
  for (const Script::Line& line : script_.lines) {
    if (line.actor == index && time >= line.from && time < line.from + kSpeaksUp)
      return {.height = 0.07 * std::sin(kPi * (time - line.from) / kSpeaksUp)};
    if (time >= line.from && time < line.until) return {};
    if (line.until <= time) from = std::max(from, line.until + kBreath);
    if (line.from > time) until = std::min(until, line.from);
  }
  // With lines that end at 10 and begin at 14, from is 10.2: turn 0 lasts until 11.8 and turn 1
  // until 13.4, but turn 2 would run into the next line and is dropped. During the breath the turn
  // is -1.
  const int turn = std::floor((time - from) / kCaperSeconds);
  const double begin = from + turn * kCaperSeconds, end = begin + kCaperSeconds;
  if (turn < 0 || end > until) return {};

  std::vector<int> players;
  for (int other = 0; other < std::ssize(script_.actors); ++other) {
    const Script::Actor& actor = script_.actors[other];
    const bool isFigure = actor.role == Role::Walker || actor.role == Role::Flier;
    // Only those who are there and stand still for the whole turn take part, so the list stays the
    // same from its first frame to its last.
    if (isFigure && actor.from <= begin && actor.until >= end && PuppetOf(other).IsCreature() &&
        SecondsGone(actor.way, begin) == SecondsGone(actor.way, end))
      players.push_back(other);
  }
  // A single player gets turns 0, 2, 4 and so on; with nobody in the list, next is never below its
  // size.
  const size_t next = turn % std::max<size_t>(players.size(), 2);  // who is alone has a rest
  if (next >= players.size() || players[next] != index) return {};

  const double share = (time - begin) / kCaperSeconds;
  // Both are 0 at the start and the end of the turn, so each caper grows out of the plain stance
  // and goes back to it without a jerk.
  const double once = std::sin(kPi * share), twice = std::sin(2 * kPi * share);
  switch ((turn + index) % 3) {
    case 0:
      return {.height = 0.15 * std::abs(twice), .stretch = 0.08 * std::abs(twice) * once};
    case 1:
      return {.height = 0.03 * std::abs(twice), .lean = 0.14 * std::sin(4 * kPi * share) * once};
    default:
      return {.lean = 0.05 * twice, .stretch = -0.16 * once * once};
  }
}

}  // namespace film
