#pragma once

#include <cairo.h>

#include <map>
#include <string>

#include "tools/film/Lips.h"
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
  svg::Raster& Drawn(const std::string& drawing);
  void Draw(cairo_t* pen, int index, double time);
  void DrawFigure(cairo_t* pen, int index, double time);

  const Script& script_;
  const Soundtrack& sound_;
  svg::Raster frame_;
  std::map<const std::string*, svg::Raster> drawn_;
  Lips lips_ = Lips::Silent();
};

}  // namespace film
