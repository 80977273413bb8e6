#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace course {

struct Outline;
class Painter;
class Workshop;

// The JSON of the lesson that `source` describes. Orders every file that it names from `workshop`,
// and appends the files that it has read to `sources`.
std::string WriteLesson(const Outline& source, const Painter& painter, Workshop& workshop,
                        std::vector<std::filesystem::path>& sources);

}  // namespace course
