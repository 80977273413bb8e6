/*
 * Turns a string into quads by stages: Shaped makes the paragraph, Typeset cuts it into lines at
 * one size, Fit chooses the size and Shown keeps the result, from which the cursor and the mesh
 * are worked out. Paragraph measures in ems, so another font size needs new lines but no new
 * shaping. The cached stages compare their inputs at each request, so a changed field needs no
 * call to clear them.
 */
#include "engine/ui/Text.h"

#include <limits>
#include <optional>
#include <tuple>

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/ui/text/GlyphAtlas.h"
#include "engine/ui/text/Paragraph.h"

namespace engine {
namespace {

// In ems. Andika's own line is a third taller, to have room for stacked accents.
constexpr float kLineHeight = 1.25f;
constexpr float kBaseLine = 0.94f;  // below the top of the line

constexpr float kEndless = std::numeric_limits<float>::infinity();
// Lets a text fit a rectangle of just its own size in spite of rounding.
constexpr float kSlack = 0.01f;

}  // namespace

// The text cut into lines at one size.
struct Text::Setting {
  float fontSize = 0;
  std::vector<Paragraph::Line> lines;
  Vec2 size{0};
};

// Each result is made when it is first asked for, and again when what it was made from differs.
struct Text::Cache {
  std::tuple<std::string, bool, bool> shapedFrom;
  std::optional<Paragraph> shaped;
  std::tuple<Vec2, float, float, float, float, bool, bool> shownFrom;
  std::optional<Setting> shown;
};

Text::Text() : cache_(std::make_unique<Cache>()) {}

// Defined here, where Cache is complete, as the unique_ptr needs that to delete it.
Text::~Text() = default;

void Text::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("text", text_)("fontSize", fontSize_)("bold", bold_)("align", align);
  fields("wrap", wrap_)("lineSpacing", lineSpacing_)("richText", richText_);
  fields("bestFit", bestFit_)("minFontSize", minFontSize_);
  fields("outline", outline)("outlineColor", outlineColor);
}

// --- Changing ---

template <class T>
void Text::Change(T& member, T value) {
  // Setting the same value again, even each frame, costs no layout.
  if (member == value) return;
  member = std::move(value);
  object->RequestLayout();
}

void Text::SetText(std::string text) { Change(text_, std::move(text)); }
void Text::SetFontSize(float size) { Change(fontSize_, size); }
void Text::SetBold(bool bold) { Change(bold_, bold); }
void Text::SetWrap(bool wrap) { Change(wrap_, wrap); }
void Text::SetRichText(bool richText) { Change(richText_, richText); }

// --- Measuring ---

const Paragraph& Text::Shaped() const {
  // Refers to the members, so the string is copied only when something has changed.
  const auto from = std::tie(text_, richText_, bold_);
  if (!cache_->shaped || cache_->shapedFrom != from) {
    cache_->shapedFrom = from;
    cache_->shaped.emplace(text_, richText_, bold_);
    // The lines hold character indexes of the old paragraph, and Shown doesn't compare the text
    // itself.
    cache_->shown.reset();
  }
  return *cache_->shaped;
}

Text::Setting Text::Typeset(float fontSize, float width) const {
  fontSize = std::max(fontSize, 1.0f);
  // A width of 480 at size 48 leaves 10 ems for a line.
  const float ems = wrap_ ? width / fontSize : kEndless;
  Setting setting{fontSize,
                  align.share.x == 0.5f ? Shaped().BreakEvenly(ems) : Shaped().Break(ems)};
  for (const Paragraph::Line& line : setting.lines) {
    setting.size.x = std::max(setting.size.x, line.width * fontSize);
  }
  // The spacing counts between lines only: three lines at size 40 and spacing 0.8 are (1 + 2 *
  // 0.8) * 1.25 * 40 = 130 high. The count is unsigned, so this relies on at least one line, for
  // an empty text too.
  setting.size.y = (1 + (setting.lines.size() - 1) * lineSpacing_) * kLineHeight * fontSize;
  return setting;
}

Text::Setting Text::Fit(Vec2 room) const {
  const auto fits = [room](const Setting& setting) {
    return setting.size.x <= room.x + kSlack && setting.size.y <= room.y + kSlack;
  };
  Setting best = Typeset(fontSize_, room.x);
  if (!bestFit_ || minFontSize_ >= fontSize_ || fits(best)) return best;

  // The largest whole size that fits, by halving.
  best = Typeset(minFontSize_, room.x);
  for (float tooBig = fontSize_;;) {
    // The best size so far is the smallest allowed or one that fits, and tooBig doesn't fit. From
    // 10 and 48 this tries 29; if that fits, 38 is next. Between neighbours such as 29 and 30 it
    // gives 29 again, which ends the search. The smallest size is returned even if it doesn't fit.
    const float size = std::ceil((best.fontSize + tooBig - 1) / 2);
    if (!(best.fontSize < size && size < tooBig)) return best;
    if (Setting tried = Typeset(size, room.x); fits(tried)) {
      best = std::move(tried);
    } else {
      tooBig = size;
    }
  }
}

const Text::Setting& Text::Shown() const {
  const Vec2 room = object->Size();
  Shaped();  // a new text forgets the old lines
  // The horizontal share belongs here because Typeset breaks centred text in another way.
  const std::tuple from(room, align.share.x, fontSize_, minFontSize_, lineSpacing_, wrap_,
                        bestFit_);
  if (!cache_->shown || cache_->shownFrom != from) {
    cache_->shownFrom = from;
    cache_->shown = Fit(room);
  }
  return *cache_->shown;
}

float Text::PreferredWidth() const { return Typeset(fontSize_, kEndless).size.x; }
float Text::PreferredHeight() const { return Typeset(fontSize_, object->Size().x).size.y; }
float Text::ShownFontSize() const { return Shown().fontSize; }
Vec2 Text::ShownSize() const { return Shown().size; }
int Text::LineCount() const { return static_cast<int>(Shown().lines.size()); }
float Text::LineHeight() const { return Shown().fontSize * kLineHeight * lineSpacing_; }
int Text::CharacterCount() const { return Shaped().CharacterCount(); }

// The top left corner of a line.
Vec2 Text::LineStart(int line) const {
  const Setting& shown = Shown();
  // The width of this line but the height of all of them: each line is aligned sideways by itself,
  // while the block keeps its place.
  const Vec2 size(shown.lines[line].width * shown.fontSize, shown.size.y);
  const Rect block = align.Place(size, object->LocalRect());
  return {block.min.x, block.max.y - line * LineHeight()};
}

Vec2 Text::CursorPosition(int index) const {
  const Setting& shown = Shown();
  // Searched from the end, so a cursor at a line's first character stands there and not behind the
  // line above.
  int line = LineCount() - 1;
  while (line > 0 && shown.lines[line].begin > index) --line;
  const auto [begin, end, width] = shown.lines[line];
  // StartOf counts from the start of the paragraph, not of the line. The clamp takes a negative
  // index to the start of the first line and one that is too large to the end of the last.
  const float ems = Shaped().StartOf(std::clamp(index, begin, end)) - Shaped().StartOf(begin);
  return LineStart(line) + Vec2(ems * shown.fontSize, 0);
}

int Text::CursorNearest(Vec2 point) const {
  // Goes up to the lowest line whose top isn't below the point; a point above them all gets the
  // first line.
  int line = LineCount() - 1;
  while (line > 0 && LineStart(line).y < point.y) --line;
  const Paragraph& shaped = Shaped();
  auto [index, end, width] = Shown().lines[line];
  // In the paragraph's ems, to compare with StartOf. The cursor passes a character once the point
  // is beyond its middle: for one from 2 to 3 ems, 2.4 stays before it and 2.6 goes behind.
  const float ems = (point.x - LineStart(line).x) / ShownFontSize() + shaped.StartOf(index);
  while (index < end && ems > (shaped.StartOf(index) + shaped.StartOf(index + 1)) / 2) ++index;
  return index;
}

// --- Drawing ---

void Text::BuildMesh(Mesh& mesh) {
  if (text_.empty()) return;
  // The rims of all letters come first, so that none covers a neighbouring letter.
  if (outline > 0) AddGlyphs(mesh, outline);
  AddGlyphs(mesh, 0);
}

// The letters themselves, or with a rim what lies behind them.
void Text::AddGlyphs(Mesh& mesh, float rim) const {
  const Setting& shown = Shown();
  const Paragraph& shaped = Shaped();
  const float em = shown.fontSize;
  // Graded by the size in pixels: 48 units at half a pixel per unit ask for 24.
  const auto grade = GlyphAtlas::Grade::For(em * mesh.pixelsPerUnit, rim / em);
  GlyphAtlas& atlas = Service<GlyphAtlas>();

  // Runs on from line to line without starting again, so glyphs and lines must both be in the
  // order of their characters.
  auto glyph = shaped.Glyphs().begin();
  for (int index = 0; const Paragraph::Line& line : shown.lines) {
    // Glyph positions count through the whole paragraph, so the line's own start is taken off;
    // then it goes from the top of the line down to the base line.
    const Vec2 origin = LineStart(index++) - Vec2(shaped.StartOf(line.begin), kBaseLine) * em;
    for (; glyph != shaped.Glyphs().end() && glyph->character < line.end; ++glyph) {
      const auto& [page, uv, box] = atlas.Get(*glyph->font, glyph->id, grade);
      if (!page) continue;
      // The alphas of tag and label are multiplied: half of a half leaves a quarter.
      const Color letter = glyph->color ? *glyph->color * kWhite.WithAlpha(color.a) : color;
      const int place = glyph->character - lift.first;
      // With first = 2 and count = 3, characters 2 to 4 are lifted.
      const float above = place >= 0 && place < lift.count ? lift.height * em : 0;
      const Vec2 pen = origin + glyph->position * em + Vec2(0, above);
      mesh.Use(page);
      mesh.AddQuad({pen + box.min * em, pen + box.max * em}, uv,
                   rim > 0 ? outlineColor * kWhite.WithAlpha(letter.a) : letter);
    }
  }
}

}  // namespace engine
