// The three files of a skeleton, in the forms of version 4.
#pragma once

#include <string>

#include "tools/skeleton/Poses.h"

namespace skeleton {

struct Page {
  std::string atlas;
  std::string png;
};

Page PackPage(const Drawing& drawing, const std::string& pictureName);
std::string WriteJson(const Poses& poses);

}  // namespace skeleton
