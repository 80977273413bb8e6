#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/draw/Pixels.h"

// PNG and JPEG files, told apart by their content. A photo that a phone has marked as turned comes
// upright. One that is broken or absurdly big gives nothing.
namespace engine {

struct PictureHeader {
  glm::ivec2 size{0};
  std::string note;  // a PNG's text "Sprite", where the art tool leaves scale and slice borders
};

// These give nothing for a file that is cut short.
std::optional<PictureHeader> ReadPictureHeader(std::string_view file);  // decodes nothing
std::optional<Pixels> DecodePicture(std::string_view file);
// Without the memory for all of it. False: the strips that came, if any, are worth nothing.
bool DecodePicture(std::string_view file, const TakeStrip& take);

std::string EncodePng(const Pixels& pixels);
std::string EncodePng(const Strips& picture);
std::string EncodeJpeg(const Pixels& pixels, int quality = 75);

}  // namespace engine
