// A drawing as it stands in a colouring book.
#pragma once

#include <pugixml.hpp>
#include <string>

namespace course {

// One thick line around each part of the drawing, and a tint of its colours inside. `unit` is as
// long in the drawing as a unit in one of 512 x 512.
std::string ColouringPage(pugi::xml_node drawing, double unit);

}  // namespace course
