#pragma once

#include <pugixml.hpp>
#include <string>

namespace svg {

// A drawing as any drawing program may have written it, in the few forms that our tools put
// together and take apart:
// - Colours, strokes and what is hidden are attributes, not CSS, and what is hidden is gone.
// - A clone is a copy of what it shows.
// - Nothing is left of the program's own notes, nor of the ids that it gave by itself.
// - The top element has a viewBox "LEFT TOP WIDTH HEIGHT", and nothing that its shapes inherit.
// Ids that others refer to begin with `name`, so that several drawings can share a picture.
//
// What can't be read throws "line N: what to do".
pugi::xml_document Plain(const std::string& text, const std::string& name);

}  // namespace svg
