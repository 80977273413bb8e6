/*
 * Turns a toy described in JSON into a .glb model with one animation, and an .xml screen that
 * shows it. Control runs straight through main: Sculpt builds the bones and their clay, Animate
 * samples the bones' turns into poses, and GlbFile takes both. Animate knows a bone only by its
 * place in the "bones" list, which is also the order in which Sculpt adds them.
 */
#include <filesystem>
#include <fstream>
#include <iostream>

#include "tools/WriteFile.h"
#include "tools/clay/GlbFile.h"

namespace {

using namespace tools;

constexpr int kDetail = 22;
constexpr int kRingsPerSpan = 5;
constexpr int kPosesPerSecond = 20;

Quat Turn(Vec3 degrees) { return Quat(glm::radians(degrees)); }

// `side` is -1 for the mirror image.
void Form(Clay& clay, const Json& part, float side) {
  const Vec3 color = ToColor(part.at("color")), mirror(side, 1, 1);
  if (part.contains("ball")) {
    const Vec3 degrees = part.contains("turn") ? ToVec3(part["turn"]) : Vec3(0);
    // The mirror flips x, so turns about y and z change their sign while one about x stays: (10,
    // 20, 30) becomes (10, -20, -30).
    return clay.Ball(ToVec3(part["ball"]) * mirror, ToVec3(part.at("radii")), color, kDetail,
                     Turn(degrees * Vec3(1, side, side)));
  }
  std::vector<Vec4> path;
  for (const Json& point : part.at("tube"))
    path.emplace_back(ToVec3(point) * mirror, point.at(3).get<float>());
  clay.Tube(path, color, kDetail, kRingsPerSpan);
}

ClayFigure Sculpt(const Json& toy) {
  ClayFigure figure;
  for (const Json& bone : toy.at("bones")) {
    // The first bone needs no "parent"; each later one must name it.
    const int parent = figure.bones.empty() ? -1 : figure.Index(bone.at("parent"));
    figure.AddBone(bone.at("name"), parent, ToVec3(bone.at("at")));
    for (const Json& part : bone.at("parts")) {
      Form(figure.clay, part, 1);
      if (part.value("pair", false)) Form(figure.clay, part, -1);
    }
  }
  return figure;
}

Quat PoseAt(const Json& turns, float share) {
  // With 5 turns, a share of 0.375 gives 1.5, halfway from turn 1 to turn 2. At a share of 1, `to`
  // stops at the last turn.
  const float at = share * (turns.size() - 1);
  const size_t from = static_cast<size_t>(at), to = std::min(from + 1, turns.size() - 1);
  const float eased = glm::smoothstep(0.0f, 1.0f, at - from);
  // Degrees are mixed, not quaternions, so 0 to 360 is a full spin.
  return Turn(glm::mix(ToVec3(turns.at(from)), ToVec3(turns.at(to)), eased));
}

Motion Animate(const Json& toy) {
  const float seconds = toy.at("seconds");
  // At least 1, since the share is divided by it. 1.5 seconds make 30 steps and 31 poses.
  const int last = std::max(static_cast<int>(seconds * kPosesPerSecond), 1);
  const Json& bones = toy.at("bones");
  Motion motion;
  for (int pose = 0; pose <= last; ++pose) {
    const float share = float(pose) / last;
    motion.times.push_back(seconds * share);
    for (int bone = 0; bone < std::ssize(bones); ++bone) {
      if (bones[bone].contains("turns"))
        motion.turns[bone].push_back(PoseAt(bones[bone]["turns"], share));
    }
  }
  return motion;
}

// The first light is the one that stays where it is while the child turns the model.
std::string LitScreen(const std::string& name) {
  return "<Object>\n  <ModelInstance model=\"" + name + R"("/>
  <Light name="Sun" rotation="32,28,0" intensity="0.45" layers="Model"/>
  <Light name="Room" kind="ambient" intensity="0.62" layers="Model"/>
</Object>
)";
}

}  // namespace

int main(int count, char** arguments) try {
  if (count != 3) {
    std::cerr << "usage: nimbra-toy NAME.toy FOLDER\n";
    return 2;
  }
  const std::filesystem::path source = arguments[1], folder = arguments[2];
  const std::string name = source.stem();
  const Json toy = Json::parse(std::ifstream(source));
  const ClayFigure figure = Sculpt(toy);

  GlbFile model(figure);
  model.AddBody();
  model.AddClip("animation", Animate(toy));
  std::filesystem::create_directories(folder);
  WriteFile(folder / (name + ".glb"), model.Bytes());
  WriteFile(folder / (name + ".xml"), LitScreen(name));
  return 0;
} catch (const std::exception& error) {
  std::cerr << "nimbra-toy: " << arguments[1] << ": " << error.what() << "\n";
  return 1;
}
