/*
 * Declares what turns a script and its soundtrack into pictures, and keeps what one frame hands on
 * to the next.
 */
#pragma once

#include <cairo.h>

#include <map>

#include "tools/film/Lips.h"
#include "tools/film/Puppet.h"
#include "tools/film/Script.h"
#include "tools/film/Soundtrack.h"
#include "tools/svg/Raster.h"

namespace film {

// Draws the frames of a film, one after the other.
class Pictures {
 public:
  Pictures(const Script& script, const Soundtrack& sound);

  const svg::Raster& At(double time);

 private:
  struct Caper;

  svg::Raster& Drawn(int index);
  Puppet& PuppetOf(int index);
  void Draw(cairo_t* pen, int index, double time);
  void DrawFigure(cairo_t* pen, int index, double time);
  void DrawPuppet(cairo_t* pen, int index, double time);
  double StressOf(int index, double time) const;
  double GazeOf(int index, double time) const;
  Caper CaperOf(int index, double time);

  // Both are only referred to, so they must outlive this object.
  const Script& script_;
  const Soundtrack& sound_;
  svg::Raster frame_;
  std::map<int, svg::Raster> drawn_;  // by actor
  std::map<int, Puppet> puppets_;
  // Shared by all actors that are lips, and changed by each one drawn.
  Lips lips_ = Lips::Silent();
};

}  // namespace film
