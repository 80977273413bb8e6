/*
 * Lets cairo draw on a raster's own pixels, and paints one raster onto whatever a pen draws on.
 */
#pragma once

#include <cairo.h>

#include "tools/svg/Raster.h"

namespace film {

inline cairo_surface_t* SurfaceOn(svg::Raster& raster) {
  return cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(raster.pixels.data()),
                                             CAIRO_FORMAT_ARGB32, raster.width, raster.height,
                                             raster.width * 4);
}

inline void Paint(cairo_t* pen, svg::Raster& raster, double x = 0, double y = 0) {
  cairo_surface_t* surface = SurfaceOn(raster);
  cairo_set_source_surface(pen, surface, x, y);
  cairo_pattern_set_filter(cairo_get_source(pen), CAIRO_FILTER_BILINEAR);
  cairo_paint(pen);
  // The pen's source still refers to the surface, so the raster must outlive it there.
  cairo_surface_destroy(surface);
}

}  // namespace film
