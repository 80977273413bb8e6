#pragma once

#include <string>

namespace nimbra {

// With a typewriter's signs in place of a word processor's, for whoever compares texts or sends
// them to the recogniser: “It’s splash—time…” is "It's splash - time...".
std::string Typewritten(std::string text);

}  // namespace nimbra
