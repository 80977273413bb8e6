/*
 * Renders an SVG file to a PNG and stores the sprite's scale, borders and overhang inside it as a
 * text chunk. ReadFacts takes them from data attributes of the top element before anything is
 * drawn, since the raster is given the scale too. AddNote then puts them into the finished PNG
 * bytes, just before these are written.
 */
#include <zlib.h>

#include <algorithm>
#include <cstdio>
#include <iterator>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

#include "tools/WriteFile.h"
#include "tools/svg/Raster.h"

namespace {

struct SpriteFacts {
  double scale = 1;
  std::vector<double> borders;
  double overhang = 0;
};

SpriteFacts ReadFacts(const char* file) {
  pugi::xml_document document;
  if (const auto result = document.load_file(file); !result) {
    throw std::runtime_error(result.description());
  }
  const pugi::xml_node svg = document.document_element();
  std::string slice = svg.attribute("data-slice").as_string("0");
  std::replace(slice.begin(), slice.end(), ',', ' ');
  std::istringstream numbers(slice);

  SpriteFacts facts{svg.attribute("data-scale").as_double(1),
                    {std::istream_iterator<double>(numbers), {}},
                    svg.attribute("data-overhang").as_double()};
  // One number stands for all four sides: "8" becomes 8 8 8 8. A missing data-slice counts as "0".
  if (facts.borders.size() == 1) facts.borders.resize(4, double(facts.borders[0]));
  if (facts.borders.size() != 4) throw std::runtime_error("data-slice wants 1 or 4 numbers");
  if (facts.scale <= 0) throw std::runtime_error("data-scale wants a number above 0");
  return facts;
}

std::string BigEndian(uint32_t number) {
  return {char(number >> 24), char(number >> 16), char(number >> 8), char(number)};
}

void AddNote(std::string& png, const SpriteFacts& facts) {
  // The 8 bytes of the PNG signature and the 25 of the IHDR chunk, which has to come first.
  constexpr size_t kEndOfHeader = 33;
  std::ostringstream text;
  // The zero byte ends the keyword of the chunk.
  text << "Sprite" << '\0' << facts.scale;
  for (double border : facts.borders) text << ' ' << border;
  text << ' ' << facts.overhang;
  const std::string chunk = "tEXt" + text.str();
  const uint32_t checksum = crc32(0, reinterpret_cast<const Bytef*>(chunk.data()), chunk.size());
  // The length counts only the text, while the checksum also covers the type "tEXt".
  png.insert(kEndOfHeader, BigEndian(text.str().size()) + chunk + BigEndian(checksum));
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    std::fputs("usage: nimbra-svg FROM.svg TO.png\n", stderr);
    return 2;
  }
  try {
    const SpriteFacts facts = ReadFacts(arguments[1]);
    std::string png = svg::Raster::OfFile(arguments[1], facts.scale).Png();
    AddNote(png, facts);
    tools::WriteFile(arguments[2], png);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s: error: %s\n", arguments[1], error.what());
    return 1;
  }
}
