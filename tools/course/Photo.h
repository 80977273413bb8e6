#pragma once

#include <pugixml.hpp>

namespace course {

// Stores the picture that an `image` of a drawing embeds as it is shown: upright, however the phone
// was held, and with no more pixels than a backdrop needs.
void FitPhoto(pugi::xml_node image);

}  // namespace course
