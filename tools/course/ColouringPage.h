// A drawing as it stands in a colouring book.
#pragma once

#include <pugixml.hpp>
#include <string>

namespace course {

// One thick line around each part of the drawing, and a tint of its colours inside.
std::string ColouringPage(pugi::xml_node drawing);

}  // namespace course
