/*
 * Rewrites a photo that an SVG image holds as base64 in its address, so that it is upright and its
 * shorter side has at most 1920 pixels. FitPhoto decodes it, applies the orientation stored with
 * it unless the drawing has already made up for that, shrinks it and puts it back into the same
 * attribute. An address without such data, or data that can't be decoded, leaves the node
 * untouched.
 */
#include "tools/course/Photo.h"

#include <gdk-pixbuf/gdk-pixbuf.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <iterator>
#include <memory>
#include <numbers>
#include <ranges>
#include <regex>
#include <sstream>
#include <string>
#include <vector>

namespace course {
namespace {

constexpr char kBegin[] = ";base64,";
constexpr double kShorterSide = 1920;  // fills any backdrop

using Photo = std::unique_ptr<GdkPixbuf, void (*)(void*)>;

Photo Decoded(const char* base64) {
  size_t size = 0;
  guchar* bytes = g_base64_decode(base64, &size);
  // The stream owns the bytes from here on and frees them with g_free when it goes.
  GInputStream* file = g_memory_input_stream_new_from_data(bytes, size, g_free);
  Photo photo(gdk_pixbuf_new_from_stream(file, nullptr, nullptr), g_object_unref);
  g_object_unref(file);
  return photo;
}

bool IsOpaque(const GdkPixbuf* photo) {
  if (!gdk_pixbuf_get_has_alpha(photo)) return true;
  const int width = gdk_pixbuf_get_width(photo);
  for (int y = 0; y < gdk_pixbuf_get_height(photo); ++y) {
    const guint8* row = gdk_pixbuf_read_pixels(photo) + y * gdk_pixbuf_get_rowstride(photo);
    for (int x = 0; x < width; ++x)
      if (row[4 * x + 3] != 255) return false;
  }
  return true;
}

// A photo is several times as large as a PNG.
std::string Encoded(GdkPixbuf* photo) {
  const bool isOpaque = IsOpaque(photo);
  char* file = nullptr;
  size_t size = 0;
  if (isOpaque) {
    gdk_pixbuf_save_to_buffer(photo, &file, &size, "jpeg", nullptr, "quality", "92", nullptr);
  } else {
    gdk_pixbuf_save_to_buffer(photo, &file, &size, "png", nullptr, nullptr);
  }
  char* base64 = g_base64_encode(reinterpret_cast<guchar*>(file), size);
  const std::string address =
      std::string("data:image/") + (isOpaque ? "jpeg" : "png") + kBegin + base64;
  g_free(base64);
  g_free(file);
  return address;
}

// Whether what lies around a photo, such as "rotate(180)", stands it on its head.
bool IsOverturned(pugi::xml_node image) {
  static const std::regex kStep(R"((rotate|scale|matrix)\s*\(([^)]*)\))");
  // SVG counts y downwards, so (0, 1) points down. Only directions matter, hence translations and
  // the centre of a rotation are ignored. "rotate(180)" turns it into (0, -1), which counts as
  // overturned; "rotate(90)" gives (-1, 0), which doesn't.
  double x = 0, y = 1;  // where its lower edge points
  for (; image; image = image.parent()) {
    const std::string transform = image.attribute("transform").value();
    const std::vector<std::smatch> steps(
        std::sregex_iterator(transform.begin(), transform.end(), kStep), {});
    // In a list of transforms the last one acts on the image first, and those of its parents
    // follow.
    for (const std::smatch& step : steps | std::views::reverse) {
      std::string text = step.str(2);
      std::ranges::replace(text, ',', ' ');
      std::istringstream numbers(text);
      std::vector<double> by(std::istream_iterator<double>(numbers), {});
      if (by.empty()) continue;
      if (step.str(1) == "rotate") {
        const double angle = by[0] * std::numbers::pi / 180;
        by = {std::cos(angle), std::sin(angle), -std::sin(angle), std::cos(angle)};
      } else if (by.size() < 4) {
        by = {by[0], 0, 0, by.back()};
      }
      const double across = x;
      x = by[0] * across + by[2] * y;
      y = by[1] * across + by[3] * y;
    }
  }
  return y < -std::abs(x);
}

// Some programs lay a photo down as it is stored, and whoever draws turns it by hand.
bool IsTurnedByHand(pugi::xml_node image, GdkPixbuf* stored, const GdkPixbuf* upright) {
  if (gdk_pixbuf_get_width(upright) == gdk_pixbuf_get_width(stored)) {
    const char* mark = gdk_pixbuf_get_option(stored, "orientation");
    // With 3 and 4, EXIF marks a photo that is stored upside down, 4 being mirrored, too. Neither
    // swaps the sides, so only the transforms can tell.
    return mark && (*mark == '3' || *mark == '4') && IsOverturned(image);
  }
  const double frame = image.attribute("width").as_double() / image.attribute("height").as_double();
  const double file = 1.0 * gdk_pixbuf_get_width(stored) / gdk_pixbuf_get_height(stored);
  // The sides are swapped here. A photo stored as 4000 by 3000 in a frame of 800 by 600 was laid
  // down as stored; a frame of 600 by 800 expects it upright. Without both attributes this is
  // false.
  return std::abs(frame / file - 1) < 0.02;
}

}  // namespace

void FitPhoto(pugi::xml_node image) {
  pugi::xml_attribute address = image.attribute("href");
  const char* data = std::strstr(address.value(), kBegin);
  if (!data) return;
  const Photo stored = Decoded(data + std::strlen(kBegin));
  if (!stored) return;
  Photo shown(gdk_pixbuf_apply_embedded_orientation(stored.get()), g_object_unref);
  if (IsTurnedByHand(image, stored.get(), shown.get()))
    shown.reset(GDK_PIXBUF(g_object_ref(stored.get())));

  const int width = gdk_pixbuf_get_width(shown.get()), height = gdk_pixbuf_get_height(shown.get());
  const double scale = kShorterSide / std::min(width, height);
  // The two are the same object if no turn was needed or wanted; then a small photo keeps its
  // bytes and isn't encoded anew.
  if (shown == stored && scale >= 1) return;
  if (scale < 1)
    shown.reset(gdk_pixbuf_scale_simple(shown.get(), std::lround(width * scale),
                                        std::lround(height * scale), GDK_INTERP_BILINEAR));
  // Without a size it is shown in its own.
  if (!image.attribute("width") && !image.attribute("height")) {
    // The size from before shrinking, so that a photo of 4032 by 3024, now 2560 by 1920, still
    // covers the same area.
    image.append_attribute("width") = width;
    image.append_attribute("height") = height;
  }
  address = Encoded(shown.get()).c_str();
}

}  // namespace course
