/*
 * A command that makes the files for one teacher from her look: a model with a face that can be
 * blended, a portrait, and a clip for each entry of an optional file of moves. The figure is built
 * once and shared by all of them, so model and clips have the same bones. Whatever throws on the
 * way ends in main, which prints it and returns 1; files written before that stay.
 */
#include <filesystem>
#include <fstream>
#include <iostream>

#include "tools/WriteFile.h"
#include "tools/clay/GlbFile.h"
#include "tools/clay/Portrait.h"
#include "tools/teacher/Face.h"
#include "tools/teacher/Moves.h"

namespace {

using namespace tools;
using nimbra::BlendShapeData;
using Path = std::filesystem::path;

Json Read(const Path& file) { return Json::parse(std::ifstream(file)); }

// A look that is "like" another says only what differs.
Json ReadLook(const Path& file) {
  const Json own = Read(file);
  if (!own.contains("like")) return own;
  // The path is relative to the file that names it, and the other look may be like a third.
  Json look = ReadLook(file.parent_path() / own["like"].get<std::string>());
  // Objects are merged entry by entry, arrays are replaced whole, and a null removes what the
  // other look had.
  look.merge_patch(own);
  return look;
}

// A model, and the screen that is the bundle's main object.
void WriteBundle(const Path& folder, const std::string& name, const GlbFile& model,
                 const std::string& componentUpToItsPath) {
  std::filesystem::create_directories(folder / name);
  WriteFile(folder / name / (name + ".glb"), model.Bytes());
  WriteFile(folder / name / (name + ".xml"), "<" + componentUpToItsPath + "=\"" + name + "\"/>\n");
}

GlbFile Skin(const Json& look, const Figure& figure) {
  std::vector<GlbFile::Shape> shapes;
  for (int shape = 0; shape < BlendShapeData::MAX_INDEX; ++shape) {
    BlendShapeData weights;
    weights.Set(shape, 1);
    shapes.push_back({"blendShape1." + std::string(BlendShapeData::GetBlendShapeName(shape)),
                      SculptFace(look, weights)});
  }
  GlbFile skin(figure);
  skin.AddBody();
  skin.AddFace(SculptFace(look, {}), shapes, figure.Index("head"));
  return skin;
}

}  // namespace

int main(int count, char** arguments) try {
  if (count != 4 && count != 5) {
    std::cerr << "usage: nimbra-teacher NAME.teacher ICON.png FOLDER [NAME.moves]\n";
    return 2;
  }
  const Json look = ReadLook(arguments[1]);
  const Path folder = arguments[3];
  const Figure figure(look);
  WriteBundle(folder, Path(arguments[1]).stem(), Skin(look, figure), "ModelInstance model");
  // The portrait needs a face in the clay, so it is added to a copy: the figure itself stays
  // without one for the clips.
  ClayFigure whole = figure;
  whole.clay.Append(SculptFace(look, {}));
  WritePortrait(arguments[2], whole, figure.Place("LeftForearm").y + 0.06f);
  if (count == 4) return 0;

  const Json moves = Read(arguments[4]);
  for (const auto& [name, keys] : moves.at("clips").items()) {
    // A clip's file is made from the figure but given neither body nor face.
    GlbFile clip(figure);
    clip.AddClip(name, Perform(figure, keys, moves.at("hands")));
    WriteBundle(folder, name, clip, "ModelAnimation clip");
  }
  return 0;
} catch (const std::exception& error) {
  std::cerr << "nimbra-teacher: " << error.what() << "\n";
  return 1;
}
