#include <filesystem>
#include <fstream>
#include <iostream>

#include "tools/MakeRule.h"
#include "tools/WriteFile.h"
#include "tools/clay/GlbFile.h"
#include "tools/clay/Portrait.h"
#include "tools/model/Dance.h"
#include "tools/model/Notation.h"

namespace {

using namespace tools;
using Path = std::filesystem::path;

// All that a source and those it includes have said.
struct Studio {
  void ReadFile(const Path& file);
  void ReadLine(const std::string& line, const Path& folder);

  Sculpture sculpture;
  std::map<std::string, Dance> dances;
  std::vector<std::string> clips;  // the dances that are no mere steps of others
  Dance* open = nullptr;
  float portraitSide = 0;
  std::vector<Path> sources;
};

void Studio::ReadFile(const Path& file) {
  std::ifstream stream(file);
  if (!stream) throw std::runtime_error("can't read " + file.string());
  sources.push_back(file.lexically_normal());
  int number = 1;
  for (std::string line; std::getline(stream, line); ++number) try {
      ReadLine(line.substr(0, line.find("# ")), file.parent_path());
    } catch (const std::exception& error) {
      throw std::runtime_error(file.string() + ":" + std::to_string(number) + ": " + error.what());
    }
}

void Studio::ReadLine(const std::string& line, const Path& folder) {
  const std::vector<std::string> words = Pieces(line, ' ');
  if (words.empty()) return;
  if (words.size() < 2) throw std::runtime_error("the line is too short");

  if (words[0] == "include") {
    ReadFile(folder / words[1]);
  } else if (words[0] == "portrait") {
    portraitSide = Numbers(words[1]).x;
  } else if (words[0] == "clip" || words[0] == "step") {
    const auto [dance, isNew] = dances.try_emplace(words[1], Numbers(words.at(2)).x);
    if (!isNew) throw std::runtime_error(words[1] + " is there already");
    open = &dance->second;
    if (words[0] == "clip") clips.push_back(words[1]);
  } else if (!line.starts_with(' ') || !open) {
    sculpture.Read(words);
  } else if (words[0] == "with") {
    if (!dances.contains(words[1])) throw std::runtime_error("there is no step " + words[1]);
    const Dance& step = dances.at(words[1]);
    const Vec2 span = Numbers(words.size() > 2 ? words[2] : "0", {0, step.length, 0, 0});
    open->Add(step, span.x, span.y);
  } else {
    const size_t keys = line.find(' ' + words[1] + ' ') + words[1].size() + 1;
    open->AddKeys(sculpture.figure, words[0], words[1], line.substr(keys));
  }
}

}  // namespace

int main(int count, char** arguments) try {
  const std::string option = count == 6 ? arguments[4] : "";
  if (count != 4 && option != "--icon" && option != "--clip") {
    std::cerr << "usage: nimbra-model SOURCE TO.glb DEPFILE [--icon TO.png | --clip NAME]\n";
    return 2;
  }
  Studio studio;
  studio.ReadFile(arguments[1]);
  const ClayFigure& figure = studio.sculpture.figure;

  GlbFile model(figure);
  if (option == "--clip") {
    studio.clips = {arguments[5]};
  } else if (!figure.clay.points.empty()) {
    model.AddBody();
  }
  for (const std::string& name : studio.clips)
    model.AddClip(name, studio.dances.at(name).Perform(studio.sculpture));
  WriteFile(arguments[2], model.Bytes());
  if (option == "--icon") WritePortrait(arguments[5], figure, 0, studio.portraitSide);
  WriteFile(arguments[3], MakeRule(arguments[2], studio.sources));
  return 0;
} catch (const std::exception& error) {
  std::cerr << "nimbra-model: " << error.what() << "\n";
  return 1;
}
