#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/core/Math.h"
#include "engine/ui/text/Font.h"

namespace engine {

class Texture;

// The pictures of the glyphs that have been drawn, white on shared pages. A service of the stage.
class GlyphAtlas {
 public:
  // How finely glyphs are pictured. It moves in steps, so a text that grows needs few pictures.
  struct Grade {
    static Grade For(float pixelsPerEm, float rimInEms);

    int size = 0;         // pixels to the em
    int rimQuarters = 0;  // of a pixel
    bool operator==(const Grade&) const = default;
  };
  struct Entry {
    std::shared_ptr<Texture> page;  // null: there is nothing to see
    Rect uv;
    Rect box;  // around the pen, in ems
  };

  const Entry& Get(Font& font, uint32_t glyph, Grade grade);  // good until the next call

 private:
  struct Key {
    const Font* font;
    uint32_t glyph;
    Grade grade;
    bool operator==(const Key&) const = default;
  };
  struct Hash {
    size_t operator()(const Key& key) const;
  };

  Entry Add(const Font::Picture& picture, int pixelsPerEm);
  glm::ivec2 Reserve(glm::ivec2 size);
  void TurnPage(glm::ivec2 size);

  std::unordered_map<Key, Entry, Hash> entries_;
  std::shared_ptr<Texture> page_;
  std::shared_ptr<std::vector<uint8_t>> alphas_;  // of its pixels
  int pageCount_ = 0;
  glm::ivec2 next_{0};  // pages fill in rows from the top left
  int rowHeight_ = 0;
};

}  // namespace engine
