/*
 * Keeps one picture for each font, glyph and grade asked for, packed in rows onto pages. On a miss
 * `Get` has the font rasterize, and `Add` copies the coverage into `alphas_` at the spot that
 * `Reserve` finds, turning the page if need be, then gives the page a new stream over them.
 * Entries share ownership of their page, so earlier pages live on after the atlas has started
 * another.
 */
#include "engine/ui/text/GlyphAtlas.h"

#include "engine/draw/Texture.h"

namespace engine {
namespace {

constexpr glm::ivec2 kPageSize{512, 256};  // but for a glyph that needs more
constexpr int kMostPages = 24;  // then all is forgotten, and what is still shown comes back
constexpr int kMargin = 1;      // keeps a neighbour out of the smoothing
constexpr float kSmallest = 8;
constexpr float kLargest = 256;
constexpr float kGradesPerDoubling = 4;
constexpr float kWidestRim = 0.5f;  // ems

Strips WhiteWith(std::shared_ptr<const std::vector<uint8_t>> alphas, glm::ivec2 size) {
  // The stream owns a share of the alphas, so they stay readable after the atlas has moved on to
  // another page.
  const auto fill = [alphas](std::span<Rgba> row, int y) {
    const uint8_t* alpha = &(*alphas)[y * row.size()];
    for (Rgba& pixel : row) pixel = {255, 255, 255, *alpha++};
  };
  return {size, [=](const TakeStrip& take) { PassStrips(size.x, {0, size.y}, fill, take); }};
}

}  // namespace

GlyphAtlas::Grade GlyphAtlas::Grade::For(float pixelsPerEm, float rimInEms) {
  // Compared this way round, a NaN also becomes the smallest size.
  const float wanted = pixelsPerEm > kSmallest ? std::min(pixelsPerEm, kLargest) : kSmallest;
  // 20 pixels give 17.28, so step 18 and a size of 23. The 0.01 keeps an exact 16 at step 16,
  // should the logarithm round up.
  const float step = std::ceil(std::log2(wanted) * kGradesPerDoubling - 0.01f);
  const int size = RoundToInt(std::exp2(step / kGradesPerDoubling));
  return {size, RoundToInt(std::clamp(rimInEms, 0.0f, kWidestRim) * size * 4)};
}

size_t GlyphAtlas::Hash::operator()(const Key& key) const {
  return std::hash<const Font*>()(key.font) + key.glyph + key.grade.size * size_t{65'599} +
         key.grade.rimQuarters * size_t{16'777'619};
}

const GlyphAtlas::Entry& GlyphAtlas::Get(Font& font, uint32_t glyph, Grade grade) {
  const Key key{&font, glyph, grade};
  if (const auto known = entries_.find(key); known != entries_.end()) return known->second;
  // `Add` may clear `entries_` when it turns the page, so it has to finish before the new entry is
  // put in.
  Entry entry = Add(font.Rasterize(glyph, grade.size, grade.rimQuarters / 4.0f), grade.size);
  return entries_[key] = std::move(entry);
}

GlyphAtlas::Entry GlyphAtlas::Add(const Font::Picture& picture, int pixelsPerEm) {
  const glm::ivec2 size = picture.size + 2 * kMargin;
  // A blank glyph takes no room on a page, but its empty entry is remembered like the others.
  if (picture.coverage.empty()) return {};

  const glm::ivec2 corner = Reserve(size);
  const glm::ivec2 first = corner + kMargin;
  for (int y = 0; y < picture.size.y; ++y) {
    std::copy_n(&picture.coverage[y * picture.size.x], picture.size.x,
                &(*alphas_)[(first.y + y) * page_->Width() + first.x]);
  }
  page_->SetStream(WhiteWith(alphas_, page_->Size()));

  // A picture 12 high whose top is 11 above the pen takes 14 rows with its margins, from 12 down
  // to -2.
  const Vec2 lowerLeft(picture.topLeft.x - kMargin, picture.topLeft.y + kMargin - size.y);
  const Vec2 page(page_->Size());
  const float em = pixelsPerEm;
  return {page_,
          {Vec2(corner) / page, Vec2(corner + size) / page},
          {lowerLeft / em, (lowerLeft + Vec2(size)) / em}};
}

glm::ivec2 GlyphAtlas::Reserve(glm::ivec2 size) {
  if (next_.x + size.x > kPageSize.x) next_ = {0, next_.y + std::exchange(rowHeight_, 0)};
  if (!page_ || next_.y + size.y > kPageSize.y || size.x > kPageSize.x) {
    TurnPage(glm::max(kPageSize, size));
  }
  rowHeight_ = std::max(rowHeight_, size.y);
  return std::exchange(next_, {next_.x + size.x, next_.y});
}

void GlyphAtlas::TurnPage(glm::ivec2 size) {
  if (++pageCount_ > kMostPages) {
    // Only the map is emptied: a page that is still held elsewhere lives on, but references from
    // earlier calls of `Get` dangle.
    entries_.clear();
    pageCount_ = 1;
  }
  page_ = std::make_shared<Texture>(size);
  alphas_ = std::make_shared<std::vector<uint8_t>>(size.x * size.y);
  page_->name = "Glyphs";
  next_ = {0, 0};
  rowHeight_ = 0;
}

}  // namespace engine
