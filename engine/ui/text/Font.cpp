/*
 * Turns characters into glyphs with HarfBuzz, and glyphs into pictures of their coverage with
 * FreeType. Both work on the same bytes, which `Shaper` holds and `Rasterizer` borrows, and each
 * is made on first need. The glyph ids that `Shape` gives are those that `Rasterize` of the same
 * `Font` takes. `Fonts` chooses the font for a character and reports what is missing.
 */
#include "engine/ui/text/Font.h"

#include <freetype/freetype.h>
#include <freetype/ftglyph.h>
#include <freetype/ftstroke.h>
#include <hb.h>

#include <algorithm>
#include <cstdio>

#include "engine/core/Assets.h"
#include "engine/core/Log.h"
#include "engine/io/Format.h"

namespace engine {
namespace {

constexpr int kSubpixels = 64;  // FreeType's fixed point

constexpr hb_feature_t kNoLigatures[] = {
    {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
    {HB_TAG('c', 'l', 'i', 'g'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};

Font::Picture PictureOf(const FT_BitmapGlyphRec& glyph) {
  const FT_Bitmap& bitmap = glyph.bitmap;
  Font::Picture picture{{bitmap.width, bitmap.rows}, {glyph.left, glyph.top}};
  for (int row = 0; row < picture.size.y; ++row) {
    // FreeType may pad its rows, so the step is the pitch, while the picture keeps only the width.
    const uint8_t* first = bitmap.buffer + row * bitmap.pitch;
    picture.coverage.insert(picture.coverage.end(), first, first + bitmap.width);
  }
  return picture;
}

}  // namespace

// Maps the file, so only the pages that are read cost memory.
struct Font::Shaper {
  // HarfBuzz answers an unreadable file with an empty blob, not null, so the face and the font
  // still exist but have no characters. The fields must stay declared in this order, as each is
  // made from the one before.
  explicit Shaper(const char* path)
      : file(hb_blob_create_from_file(path)),
        face(hb_face_create(file, 0)),
        font(hb_font_create(face)) {}
  ~Shaper() {
    hb_buffer_destroy(buffer);
    hb_font_destroy(font);
    hb_face_destroy(face);
    hb_blob_destroy(file);
  }

  hb_blob_t* file;
  hb_face_t* face;
  hb_font_t* font;
  hb_buffer_t* buffer = hb_buffer_create();
};

struct Font::Rasterizer {
  explicit Rasterizer(hb_blob_t* file) {
    unsigned length = 0;
    const auto* bytes = reinterpret_cast<const FT_Byte*>(hb_blob_get_data(file, &length));
    if (FT_Init_FreeType(&library) || FT_Stroker_New(library, &stroker)) return;
    // FreeType does not copy the bytes, so the blob must outlive the face: `Font` declares
    // `rasterizer_` after `shaper_`, and so destroys it first. Index 0 has to match the face in
    // `Shaper`, or the glyph ids would mean other shapes.
    FT_New_Memory_Face(library, bytes, length, 0, &face);
  }
  ~Rasterizer() {
    // The stroker goes before the library that it came from, which then closes the face too.
    FT_Stroker_Done(stroker);
    FT_Done_FreeType(library);
  }

  FT_Library library = nullptr;
  FT_Stroker stroker = nullptr;
  FT_Face face = nullptr;
};

Font::Font(std::string path) : path_(std::move(path)) {}

// Stands here because `Shaper` and `Rasterizer` are incomplete types in the header.
Font::~Font() = default;

Font::Shaper& Font::OpenShaper() {
  if (!shaper_) {
    const auto file = BuiltIn().Locate(path_);
    if (!file) LogError("There is no font " + path_);
    // Made even without a file, so the error is logged once and later calls find an empty font.
    shaper_ = std::make_unique<Shaper>(file.value_or("").c_str());
  }
  return *shaper_;
}

bool Font::Has(char32_t character) {
  hb_codepoint_t glyph = 0;
  return hb_font_get_nominal_glyph(OpenShaper().font, character, &glyph);
}

std::vector<Font::Glyph> Font::Shape(std::u32string_view characters) {
  const Shaper& shaper = OpenShaper();
  hb_buffer_t* buffer = shaper.buffer;
  const int length = static_cast<int>(characters.size());
  // The buffer is reused. Clearing it also drops the direction and the script, so each call sets
  // them again.
  hb_buffer_clear_contents(buffer);
  hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(characters.data()), length, 0,
                      length);
  hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
  hb_buffer_set_script(buffer, HB_SCRIPT_LATIN);
  hb_shape(shaper.font, buffer, kNoLigatures, std::size(kNoLigatures));

  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
  const float em = hb_face_get_upem(shaper.face);
  std::vector<Glyph> glyphs(count);
  for (unsigned i = 0; i < count; ++i) {
    // The font's scale is left at its units per em, so an advance of 1024 out of 2048 becomes 0.5.
    // The cluster is an index into `characters`.
    glyphs[i] = {infos[i].codepoint, static_cast<int>(infos[i].cluster), places[i].x_advance / em,
                 Vec2(places[i].x_offset, places[i].y_offset) / em};
  }
  return glyphs;
}

Font::Picture Font::Rasterize(uint32_t glyph, int size, float rim) {
  if (!rasterizer_) rasterizer_ = std::make_unique<Rasterizer>(OpenShaper().file);
  const auto& [library, stroker, face] = *rasterizer_;
  FT_Glyph shape = nullptr;
  // A null face means that FreeType could not open the font. The stroker needs outlines, so
  // embedded bitmaps are refused.
  if (!face || FT_Set_Pixel_Sizes(face, 0, size) ||
      FT_Load_Glyph(face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) ||
      FT_Get_Glyph(face->glyph, &shape)) {
    return {};
  }
  if (rim > 0) {
    // A rim of 2.25 pixels is 144 here. Only the outer border is kept, which gives the whole
    // letter grown, not a ring.
    FT_Stroker_Set(stroker, std::lround(rim * kSubpixels), FT_STROKER_LINECAP_ROUND,
                   FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&shape, stroker, /*inside=*/false, /*destroy=*/true);
  }
  Picture picture;
  // Success replaces `shape` by the bitmap glyph and frees the outline; after a failure it is
  // still the outline. Either way one glyph is left to free below.
  if (!FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, /*destroy=*/true)) {
    picture = PictureOf(*reinterpret_cast<FT_BitmapGlyph>(shape));
  }
  FT_Done_Glyph(shape);
  return picture;
}

Font& Fonts::For(char32_t character, bool bold) {
  Font& latin = bold ? bold_ : regular_;
  // What neither font has goes to the Latin one. The Chinese file is not opened until the Latin
  // font lacks something.
  return latin.Has(character) || !chinese_.Has(character) ? latin : chinese_;
}

// An accent that it lacks comes after a letter that it has.
void Fonts::TellWhatIsMissing(std::u32string_view characters, Font& font) {
  const auto missing = std::ranges::find_if(characters, [&](char32_t c) { return !font.Has(c); });
  if (missing == characters.end() || !missing_.insert(*missing).second) return;
  char code[16];
  std::snprintf(code, sizeof code, "U+%04X", static_cast<unsigned>(*missing));
  LogWarning(
      Format("No font has the character {0} ({1}): it is left out", EncodeUtf8(*missing), code));
}

}  // namespace engine
