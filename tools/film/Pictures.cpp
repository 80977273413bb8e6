#include "tools/film/Pictures.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace film {
namespace {

using Role = Script::Actor::Role;

constexpr double kPi = std::numbers::pi;
constexpr double kFeet = 30.0 / 32;  // so far down its drawing a figure stands
constexpr double kPopSeconds = 0.35;
constexpr double kPopScale = 0.6;  // smaller, a figure would be a speck and a title a hair
constexpr double kStepSeconds = 0.35;
constexpr double kBlinkEvery = 2.9;
constexpr double kBlinkSeconds = 0.12;

cairo_surface_t* SurfaceOn(svg::Raster& raster) {
  return cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(raster.pixels.data()),
                                             CAIRO_FORMAT_ARGB32, raster.width, raster.height,
                                             raster.width * 4);
}

void Paint(cairo_t* pen, svg::Raster& raster, double x = 0, double y = 0) {
  cairo_surface_t* surface = SurfaceOn(raster);
  cairo_set_source_surface(pen, surface, x, y);
  cairo_pattern_set_filter(cairo_get_source(pen), CAIRO_FILTER_BILINEAR);
  cairo_paint(pen);
  cairo_surface_destroy(surface);
}

// From 0 to 1 and a little beyond on the way.
double Pop(double seconds) {
  const double left = std::clamp(seconds / kPopSeconds, 0.0, 1.0) - 1;
  return 1 + left * left * (2.7 * left + 1.7);
}

struct Place {
  double x, y;
  double stride = 0;  // from -1 to 1 and back while it goes
};

Place PlaceAt(const std::vector<Script::Stop>& way, double time) {
  const auto next = std::ranges::upper_bound(way, time, {}, &Script::Stop::time);
  if (next == way.end()) return {way.back().x, way.back().y};
  const Script::Stop& last = next == way.begin() ? *next : next[-1];
  if (last.x == next->x && last.y == next->y) return {last.x, last.y};
  const double share = (time - last.time) / (next->time - last.time);
  const double steps = std::max(1.0, std::round((next->time - last.time) / kStepSeconds));
  return {std::lerp(last.x, next->x, share), std::lerp(last.y, next->y, share),
          std::sin(share * steps * kPi)};
}

void DrawShadow(cairo_t* pen, double size) {
  cairo_save(pen);
  cairo_scale(pen, size * 0.36, size * 0.05);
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
    const double near = size * 0.26, far = near + size * 0.1 * loudness;
    cairo_move_to(pen, near * std::sin(angle), -size * 0.72 - near * std::cos(angle));
    cairo_line_to(pen, far * std::sin(angle), -size * 0.72 - far * std::cos(angle));
  }
  cairo_stroke(pen);
}

}  // namespace

Pictures::Pictures(const Script& script, const Soundtrack& sound)
    : script_(script), sound_(sound), frame_(script.width, script.height) {}

const svg::Raster& Pictures::At(double time) {
  cairo_surface_t* surface = SurfaceOn(frame_);
  cairo_t* pen = cairo_create(surface);
  for (int index = 0; index < std::ssize(script_.actors); ++index) {
    const Script::Actor& actor = script_.actors[index];
    if (time < actor.from || time >= actor.until) continue;
    cairo_save(pen);
    Draw(pen, index, time);
    cairo_restore(pen);
  }
  cairo_destroy(pen);
  cairo_surface_destroy(surface);
  return frame_;
}

svg::Raster& Pictures::Drawn(const std::string& drawing) {
  if (!drawn_.contains(&drawing)) drawn_.emplace(&drawing, svg::Raster::OfText(drawing, 1));
  return drawn_.at(&drawing);
}

void Pictures::Draw(cairo_t* pen, int index, double time) {
  const Script::Actor& actor = script_.actors[index];
  if (actor.role == Role::Scenery) {
    cairo_set_operator(pen, CAIRO_OPERATOR_SOURCE);
    Paint(pen, Drawn(actor.drawing));
  } else if (actor.role == Role::LipsFromFront || actor.role == Role::LipsFromSide) {
    const std::optional<Soundtrack::Sound> sound = sound_.SoundAt(index, time + 0.04);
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
    return moment >= script_.seconds || std::ranges::any_of(script_.actors, [=](const auto& other) {
             return other.role == Role::Scenery && other.from == moment;
           });
  };
  const double grown = (isCut(actor.from) ? 1 : Pop(time - actor.from)) *
                       (isCut(actor.until) ? 1 : Pop(actor.until - time));
  if (grown < 0.02) return;
  const bool fades = grown < 0.9;
  if (fades) cairo_push_group(pen);

  const double loudness = sound_.Loudness(index, time);
  const bool eyesClosed = std::fmod(time + index * 0.9, kBlinkEvery) < kBlinkSeconds;
  const std::string& look = loudness > 0.45 ? actor.talking
                            : eyesClosed    ? actor.blinking
                                            : actor.drawing;
  svg::Raster& drawing = Drawn(look.empty() ? actor.drawing : look);
  const double size = drawing.height;
  const Place place = PlaceAt(actor.way, time);
  const double breath = std::sin(time * 2.4 + index * 1.7);

  cairo_translate(pen, place.x, place.y);
  const double scale = std::lerp(kPopScale, 1, grown);
  cairo_scale(pen, scale, scale);
  if (actor.role == Role::Walker) {
    DrawShadow(pen, size);
    cairo_translate(pen, 0, -std::abs(place.stride) * size * 0.1);
    const double sway = 0.035 * std::sin(time * 1.6 + index * 2.3);
    cairo_rotate(pen, place.stride * 0.06 + sway + loudness * 0.03 * std::sin(time * 7));
    const double stretch = 0.012 * breath + 0.06 * loudness;
    cairo_scale(pen, 1 - stretch / 2, 1 + stretch);
  } else if (actor.role == Role::Flier) {
    const double drift = std::sin(time * 1.1 + index * 2.3);
    cairo_translate(pen, drift * 0.07 * size, (breath * 0.06 - loudness * 0.04) * size);
    cairo_rotate(pen, place.stride * 0.08 + drift * 0.05);
  }
  Paint(pen, drawing, -drawing.width / 2, -std::round(size * kFeet));
  if (loudness > 0.1) DrawVoice(pen, size, loudness);
  if (!fades) return;
  cairo_pop_group_to_source(pen);
  cairo_paint_with_alpha(pen, grown / 0.9);
}

}  // namespace film
