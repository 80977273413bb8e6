#pragma once

#include <string>
#include <string_view>

#include "engine/model/Model.h"

namespace engine {

// Reads glTF 2.0, binary or text. Buffers and pictures that it names come from `assets`, below
// `folder`, and from nowhere else. Throws when the file is broken.
Model ReadGltf(std::string_view file, Assets& assets, const std::string& folder);

}  // namespace engine
