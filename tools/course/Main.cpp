#include <algorithm>
#include <cctype>
#include <cstdio>

#include "tools/MakeRule.h"
#include "tools/WriteFile.h"
#include "tools/course/Guide.h"
#include "tools/course/Lesson.h"
#include "tools/course/MovingPages.h"
#include "tools/course/Outline.h"
#include "tools/course/Painter.h"
#include "tools/course/Videos.h"
#include "tools/course/Workshop.h"

namespace {

// It is a part of addresses, where a comma parts it from the type, and of the tests' names.
void CheckName(const course::Outline& source) {
  if (source.file.extension() == ".txt")
    source.Fail("save this file as " + source.file.stem().string() + ", without the .txt");
  const auto fits = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; };
  if (!std::ranges::all_of(source.file.stem().string(), fits))
    source.Fail(
        "rename this file: only plain letters, digits and hyphens can stand in the name of "
        "a course, such as first-letters.course");
}

}  // namespace

int main(int count, char** arguments) try {
  using namespace course;
  namespace fs = std::filesystem;
  if (count != 6 && count != 9) {
    std::fputs(
        "usage: nimbra-course FROM.course DRAWINGS MODULES TO ADDRESS [DEPFILE STORE SPOKEN]\n"
        "DRAWINGS is the folder of the pictures that the course names, and MODULES the table\n"
        "of the modules and their keys.\n"
        "Writes TO.json and fills the folder TO, which is published as ADDRESS.\n"
        "From a FROM.film it writes TO.mp4 in place of the JSON.\n"
        "What is made is kept in the folder STORE, for the other courses that need it.\n"
        "The file SPOKEN lists the lines that are heard, and their recordings.\n",
        stderr);
    return 2;
  }
  const std::string to = arguments[4];
  std::vector<fs::path> sources;
  Outline source = Outline::Read(arguments[1], sources);
  CheckName(source);
  PutSceneryBehind(source);
  Workshop workshop(fs::canonical("/proc/self/exe").parent_path(), to, arguments[5]);
  if (count == 9) workshop.store = arguments[7];
  const Drawings drawings(arguments[2], sources);
  const Guide guide(arguments[3], sources);
  const Painter painter(drawings);
  Author author(source, painter, workshop, sources);
  const bool isFilm = source.file.extension() == ".film";
  const std::string made = isFilm ? FilmAlone(author) : Lesson(author, guide).dump(2) + "\n";
  workshop.Deliver();
  const std::string file = to + (isFilm ? ".mp4" : ".json");
  tools::WriteFile(file, isFilm ? ReadText(to / fs::path(made + ".mp4").filename()) : made);

  std::string warnings;
  for (const std::string& warning : author.warnings) warnings += "warning: " + warning + "\n";
  std::fputs(warnings.c_str(), stderr);
  if (count == 9) {
    // `scripts/build` shows them each time, until they are mended.
    tools::WriteFile(to + ".warnings", warnings);
    tools::WriteFile(arguments[6], tools::MakeRule(file, sources));
    tools::WriteFile(arguments[8], workshop.recordings.ListOf(workshop.Lines()));
  }
  return 0;
} catch (const std::exception& error) {
  const std::string mistake = std::string("error: ") + error.what() + "\n";
  std::fputs(mistake.c_str(), stderr);
  // `scripts/build` shows it again, below all that the build tool says.
  if (count == 9) tools::WriteFile(std::string(arguments[4]) + ".mistake", mistake);
  return 1;
}
