#include "tools/svg/Raster.h"

#include <librsvg/rsvg.h>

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

template <auto Free>
struct Freeing {
  void operator()(auto* pointer) const { Free(pointer); }
};

auto SurfaceOn(Raster& raster) {
  return std::unique_ptr<cairo_surface_t, Freeing<cairo_surface_destroy>>(
      cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(raster.pixels.data()),
                                          CAIRO_FORMAT_ARGB32, raster.width, raster.height,
                                          raster.width * 4));
}

Raster Draw(RsvgHandle* opened, GError*& error, double scale) {
  const std::unique_ptr<RsvgHandle, Freeing<g_object_unref>> svg(opened);
  if (!svg) throw std::runtime_error(error->message);
  double width = 0, height = 0;
  if (!rsvg_handle_get_intrinsic_size_in_pixels(svg.get(), &width, &height)) {
    throw std::runtime_error("the svg element needs a width and a height");
  }

  const RsvgRectangle area{0, 0, std::round(width * scale), std::round(height * scale)};
  Raster raster(area.width, area.height);
  const auto surface = SurfaceOn(raster);
  const std::unique_ptr<cairo_t, Freeing<cairo_destroy>> pen(cairo_create(surface.get()));
  if (!rsvg_handle_render_document(svg.get(), pen.get(), &area, &error)) {
    throw std::runtime_error(error->message);
  }
  cairo_surface_flush(surface.get());
  return raster;
}

}  // namespace

Raster Raster::OfFile(const std::string& file, double scale) {
  GError* error = nullptr;
  return Draw(rsvg_handle_new_from_file(file.c_str(), &error), error, scale);
}

Raster Raster::OfText(const std::string& text, double scale) {
  GError* error = nullptr;
  const auto* bytes = reinterpret_cast<const guint8*>(text.data());
  return Draw(rsvg_handle_new_from_data(bytes, text.size(), &error), error, scale);
}

std::string Raster::Png() {
  std::string png;
  const auto append = [](void* to, const unsigned char* bytes, unsigned length) {
    static_cast<std::string*>(to)->append(bytes, bytes + length);
    return CAIRO_STATUS_SUCCESS;
  };
  if (const cairo_status_t status =
          cairo_surface_write_to_png_stream(SurfaceOn(*this).get(), append, &png)) {
    throw std::runtime_error(cairo_status_to_string(status));
  }
  return png;
}

}  // namespace svg
