/*
 * Reads a script from a JSON file whose keys are the names of the fields; a file that can't be
 * read or a key that is missing ends in an exception.
 */
#include "tools/film/Script.h"

#include <fstream>
#include <nlohmann/json.hpp>

namespace film {

using Role = Script::Actor::Role;
// A name that isn't in this table becomes its first entry, Scenery, without an error.
NLOHMANN_JSON_SERIALIZE_ENUM(Role, {{Role::Scenery, "scenery"},
                                    {Role::Walker, "walker"},
                                    {Role::Flier, "flier"},
                                    {Role::Title, "title"},
                                    {Role::LipsFromFront, "front"},
                                    {Role::LipsFromSide, "side"}})
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(Script::Stop, time, x, y)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(Script::Actor, role, from, until, drawing, life, way)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(Script::Line, from, until, text, speaker, slow, actor)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(Script, width, height, seconds, music, actors, lines)

Script Script::Read(const std::string& file) {
  return nlohmann::json::parse(std::ifstream(file)).get<Script>();
}

}  // namespace film
