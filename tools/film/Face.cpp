#include "tools/film/Face.h"

namespace film {

std::string Framed(int width, int height, int left, const std::string& face) {
  return Join("<svg xmlns='http://www.w3.org/2000/svg' width='" + std::to_string(width) +
                  "' height='" + std::to_string(height) + "' viewBox='" + std::to_string(left) +
                  " 64 512 384' stroke-linejoin='round' stroke-linecap='round'>",
              "<rect width='600' height='512' fill='#cfeef2'/>", face, "</svg>");
}

}  // namespace film
