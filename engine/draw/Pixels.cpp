/*
 * Converts, passes on and resizes RGBA pixels. Pictures can travel as strips of rows: PassStrips
 * has them filled row by row and hands them to a TakeStrip, and Halving wraps one such taker in
 * another. Resized works on whole pictures, with one TentFilter for each axis. Mixing goes through
 * Weighted and Unweighted, which keep colours multiplied by alpha in between.
 */
#include "engine/draw/Pixels.h"

namespace engine {
namespace {

// What each old pixel gives to one new pixel, along one axis.
struct Taps {
  int first = 0;
  std::vector<float> weights;
};

// A tent over each new pixel: it interpolates when stretching and averages when shrinking.
std::vector<Taps> TentFilter(int from, int to) {
  const float step = static_cast<float>(from) / to;
  const float reach = std::max(step, 1.0f);
  std::vector<Taps> filter(to);
  for (int i = 0; i < to; ++i) {
    // From 4 pixels to 2, step and reach are 2: the first centre is 0.5, and the old pixels 0, 1
    // and 2 weigh 0.75, 0.75 and 0.25 before the division by their sum, 1.75. That division also
    // makes up for a tent cut off at the border.
    const float center = (i + 0.5f) * step - 0.5f;
    const int last = std::min(from - 1, static_cast<int>(std::floor(center + reach)));
    Taps& taps = filter[i];
    taps.first = std::max(0, static_cast<int>(std::ceil(center - reach)));
    float sum = 0;
    for (int old = taps.first; old <= last; ++old) {
      sum += taps.weights.emplace_back(std::max(0.0f, 1 - std::abs(old - center) / reach));
    }
    for (float& weight : taps.weights) weight /= sum;
  }
  return filter;
}

// Colours are mixed by their alpha, so that what can't be seen does not bleed into the edges.
Vec4 Weighted(Rgba pixel) { return Vec4(pixel.r, pixel.g, pixel.b, 1) * float(pixel.a); }

Rgba Unweighted(Vec4 sum) {
  if (sum.a <= 0) return {};
  const glm::u8vec4 bytes(Vec4(Vec3(sum) / sum.a, sum.a) + 0.5f);
  return {bytes.r, bytes.g, bytes.b, bytes.a};
}

// One opaque red pixel among three clear ones gives the same red with alpha 64, not a darker red.
Rgba Mean(Rgba a, Rgba b, Rgba c, Rgba d) {
  if (a == b && a == c && a == d) return a;  // as most are
  return Unweighted((Weighted(a) + Weighted(b) + Weighted(c) + Weighted(d)) / 4.0f);
}

}  // namespace

Rgba Rgba::From(Color color) {
  const auto byte = [](float share) {
    // NaN fails the comparison and becomes 0, as negative shares do; 0.5 gives 128.
    return uint8_t(share > 0 ? Clamp01(share) * 255 + 0.5f : 0);
  };
  return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

// Undoes a multiplication by alpha: a part of 64 at alpha 128 gives (64 * 255 + 64) / 128 = 128.
void DivideByAlpha(std::span<Rgba> pixels) {
  for (Rgba& pixel : pixels) {
    if (pixel.a == 255 || pixel.a == 0) continue;
    for (uint8_t* part : {&pixel.r, &pixel.g, &pixel.b}) {
      *part = std::min(255, (*part * 255 + pixel.a / 2) / pixel.a);
    }
  }
}

// `rows` excludes its second number: 0 to 40 gives strips of 16, 16 and 8. The buffer is used
// again, so a taker must copy what it wants to keep.
void PassStrips(int width, glm::ivec2 rows, const std::function<void(std::span<Rgba>, int)>& fill,
                const TakeStrip& take) {
  constexpr int kRowsInAStrip = 16;
  std::vector<Rgba> strip;
  for (int first = rows[0]; first < rows[1]; first += kRowsInAStrip) {
    const int count = std::min(kRowsInAStrip, rows[1] - first);
    strip.resize(count * width);
    for (int i = 0; i < count; ++i) fill(std::span(strip).subspan(i * width, width), first + i);
    take(strip, first);
  }
}

void PassRows(const Pixels& pixels, glm::ivec2 rows, const TakeStrip& take) {
  const auto copy = [&](std::span<Rgba> row, int y) {
    std::copy_n(&pixels.data[y * row.size()], row.size(), row.begin());
  };
  PassStrips(pixels.size.x, rows, copy, take);
}

void PassPlain(glm::ivec2 size, Rgba color, const TakeStrip& take) {
  const auto fill = [color](std::span<Rgba> row, int) { std::ranges::fill(row, color); };
  PassStrips(size.x, {0, size.y}, fill, take);
}

// Strips must begin on even rows, and only the last may have an odd count, as PassStrips gives
// them from row 0. An odd last row or column is paired with itself: 5 x 3 becomes 3 x 2.
TakeStrip Halving(int width, TakeStrip take) {
  return [width, take = std::move(take)](std::span<Rgba> strip, int firstRow) {
    const int rows = strip.size() / width;
    Pixels half((glm::ivec2(width, rows) + 1) / 2);
    for (int y = 0; y < half.size.y; ++y) {
      const Rgba *upper = &strip[2 * y * width], *lower = upper + (2 * y + 1 < rows ? width : 0);
      for (int x = 0; x < half.size.x; ++x) {
        const int left = 2 * x, right = std::min(left + 1, width - 1);
        half.At(x, y) = Mean(upper[left], upper[right], lower[left], lower[right]);
      }
    }
    take(half.data, firstRow / 2);
  };
}

// `pixels` must outlive the taker and be as wide as the strips.
TakeStrip CopyInto(Pixels& pixels) {
  return [&pixels](std::span<Rgba> strip, int firstRow) {
    std::ranges::copy(strip, &pixels.At(0, firstRow));
  };
}

Pixels Gathered(const Strips& picture) {
  Pixels pixels(picture.size);
  picture.pass(CopyInto(pixels));
  return pixels;
}

Pixels Resized(const Pixels& pixels, glm::ivec2 size) {
  if (size == pixels.size) return pixels;
  Pixels resized(size);
  if (pixels.data.empty() || resized.data.empty()) return resized;

  const std::vector<Taps> columns = TentFilter(pixels.size.x, size.x);
  const std::vector<Taps> rows = TentFilter(pixels.size.y, size.y);
  std::vector<Vec4> line;
  // The old rows are first mixed into `line`, still at the old width, which is then mixed across.
  // Rounding to bytes happens once, at the end.
  for (int y = 0; y < size.y; ++y) {
    line.assign(pixels.size.x, Vec4(0));
    for (int old = rows[y].first; float weight : rows[y].weights) {
      for (int x = 0; x < pixels.size.x; ++x) line[x] += Weighted(pixels.At(x, old)) * weight;
      ++old;
    }
    for (int x = 0; x < size.x; ++x) {
      Vec4 sum(0);
      for (int old = columns[x].first; float weight : columns[x].weights) {
        sum += line[old++] * weight;
      }
      resized.At(x, y) = Unweighted(sum);
    }
  }
  return resized;
}

}  // namespace engine
