// The small things that the lines of a model are made of. What can't be read throws.
#pragma once

#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

#include "tools/clay/Clay.h"

namespace tools {

// Without the empty ones.
inline std::vector<std::string> Pieces(const std::string& text, char separator) {
  std::vector<std::string> pieces;
  std::istringstream stream(text);
  for (std::string piece; std::getline(stream, piece, separator);)
    if (piece.find_first_not_of(' ') != std::string::npos) pieces.push_back(piece);
  return pieces;
}

// "1,2,3", over `rest`. With `spreads`, a single number stands for all.
inline Vec4 Numbers(const std::string& text, Vec4 rest = Vec4(0), bool spreads = false) {
  const std::vector<std::string> pieces = Pieces(text, ',');
  if (pieces.empty() || pieces.size() > 4) throw std::runtime_error("wants numbers: " + text);
  for (int i = 0; i < std::ssize(pieces); ++i) {
    std::istringstream stream(pieces[i]);
    if (std::string more; !(stream >> rest[i]) || stream >> more)
      throw std::runtime_error("this is no number: " + pieces[i]);
  }
  return spreads && pieces.size() == 1 ? Vec4(rest.x) : rest;
}

inline Vec3 Size(const std::string& text) { return Numbers(text, Vec4(1), true); }

// Degrees about x, y and z; a single number is about z.
inline Vec3 Angles(const std::string& text) {
  const Vec3 angles = Numbers(text);
  return text.find(',') == std::string::npos ? Vec3(0, 0, angles.x) : angles;
}

}  // namespace tools
