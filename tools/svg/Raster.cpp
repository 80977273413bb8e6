/*
 * Draws SVG files or SVG text into pixels in memory and packs them as PNG. Both ways in open a
 * librsvg handle and pass it to Draw, which sizes the raster and lets cairo paint straight into
 * its vector. The pixels stay as cairo leaves them, with colors multiplied by alpha, until Png
 * divides that out on a copy of its own. What librsvg or libpng reports as failed is thrown as a
 * std::runtime_error.
 */
#include "tools/svg/Raster.h"

#include <librsvg/rsvg.h>
#include <png.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

// For the sanitizer: the font configuration that a drawing with text loads is never freed. A tool
// that has done its work prints nothing.
extern "C" [[gnu::visibility("default")]] const char* __lsan_default_options() {
  return "print_suppressions=0";
}
extern "C" [[gnu::visibility("default")]] const char* __lsan_default_suppressions() {
  return "leak:libfontconfig";
}

namespace svg {
namespace {

// Else 10 MB are the most, and photos are embedded in drawings.
constexpr RsvgHandleFlags kFlags = RSVG_HANDLE_FLAG_UNLIMITED;

// The freeing function is part of the type, so a unique_ptr with this deleter has no function
// pointer to carry or to set.
template <auto Free>
struct Freeing {
  void operator()(auto* pointer) const { Free(pointer); }
};

// The surface borrows the raster's memory: the vector must neither be resized nor go away while
// the surface is in use.
auto SurfaceOn(Raster& raster) {
  return std::unique_ptr<cairo_surface_t, Freeing<cairo_surface_destroy>>(
      cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(raster.pixels.data()),
                                          CAIRO_FORMAT_ARGB32, raster.width, raster.height,
                                          raster.width * 4));
}

// Takes over the handle. The error comes by reference because the call that fills it is another
// argument of the same call, and those may be evaluated in either order.
Raster Draw(RsvgHandle* opened, GError*& error, double scale) {
  const std::unique_ptr<RsvgHandle, Freeing<g_object_unref>> svg(opened);
  if (!svg) throw std::runtime_error(error->message);
  double width = 0, height = 0;
  if (!rsvg_handle_get_intrinsic_size_in_pixels(svg.get(), &width, &height)) {
    throw std::runtime_error("the svg element needs a width and a height");
  }

  // A width of 10.4 at scale 2 becomes 21 pixels, so the pen below scales by 21 / 10.4 and not by
  // 2.
  Raster raster(std::round(width * scale), std::round(height * scale));
  const auto surface = SurfaceOn(raster);
  const std::unique_ptr<cairo_t, Freeing<cairo_destroy>> pen(cairo_create(surface.get()));
  // All of the last column and row is drawn on: else what lies beside it would show a seam.
  cairo_scale(pen.get(), raster.width / width, raster.height / height);
  const RsvgRectangle area{0, 0, width, height};
  if (!rsvg_handle_render_document(svg.get(), pen.get(), &area, &error)) {
    throw std::runtime_error(error->message);
  }
  cairo_surface_flush(surface.get());
  return raster;
}

uint32_t DividedByAlpha(uint32_t pixel) {
  const uint32_t alpha = pixel >> 24;
  if (alpha == 0 || alpha == 255) return pixel;
  uint32_t plain = alpha << 24;
  for (int shift : {0, 8, 16}) {
    // Half of alpha is added to round: 64 at alpha 128 gives (16320 + 64) / 128 = 128. The cap
    // keeps a color greater than its alpha from spilling into the next byte.
    plain |= std::min(((pixel >> shift & 255) * 255 + alpha / 2) / alpha, 255u) << shift;
  }
  return plain;
}

}  // namespace

Raster Raster::OfFile(const std::string& file, double scale) {
  const std::unique_ptr<GFile, Freeing<g_object_unref>> place(g_file_new_for_path(file.c_str()));
  GError* error = nullptr;
  return Draw(rsvg_handle_new_from_gfile_sync(place.get(), kFlags, nullptr, &error), error, scale);
}

Raster Raster::OfText(const std::string& text, double scale) {
  const std::unique_ptr<GInputStream, Freeing<g_object_unref>> bytes(
      g_memory_input_stream_new_from_data(text.data(), text.size(), nullptr));
  GError* error = nullptr;
  return Draw(rsvg_handle_new_from_stream_sync(bytes.get(), nullptr, kFlags, nullptr, &error),
              error, scale);
}

Raster::Area Raster::Ink() const {
  // It starts inside out, so an empty picture gives left = width, top = height and zeros for the
  // others.
  Area area{width, height, 0, 0};
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      if (!pixels[size_t(y) * width + x]) continue;
      area = {std::min(area.left, x), std::min(area.top, y), std::max(area.right, x + 1), y + 1};
    }
  }
  return area;
}

// Without filters, which take longer to undo than the rest takes to unpack.
std::string Raster::Png() const {
  std::vector<uint32_t> plain(pixels.size());
  std::ranges::transform(pixels, plain.begin(), DividedByAlpha);
  png_image image{.version = PNG_IMAGE_VERSION,
                  .width = png_uint_32(width),
                  .height = png_uint_32(height),
                  .format = PNG_FORMAT_BGRA,
                  .flags = PNG_IMAGE_FLAG_FAST};
  // This is an upper bound. Writing sets the length to what was used, and the string is cut to
  // that.
  png_alloc_size_t length = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string png(length, '\0');
  if (!png_image_write_to_memory(&image, png.data(), &length, false, plain.data(), 0, nullptr)) {
    throw std::runtime_error(image.message);
  }
  png.resize(length);
  return png;
}

}  // namespace svg
