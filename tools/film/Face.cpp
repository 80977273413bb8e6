#include "tools/film/Face.h"

namespace film {

std::string Framed(int width, int height, int left, const std::string& face) {
  return Join("<svg xmlns='http://www.w3.org/2000/svg' width='" + std::to_string(width) +
                  "' height='" + std::to_string(height) + "' viewBox='" + std::to_string(left) +
                  " -163 800 600' stroke-linejoin='round' stroke-linecap='round'>",
              "<rect x='-200' y='-163' width='900' height='600' fill='#cfeef2'/>", face, "</svg>");
}

}  // namespace film
