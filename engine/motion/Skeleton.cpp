/*
 * Loads a skeleton from a JSON file and an atlas that share one path. With both present, Load
 * passes them and the picture to Read; with the JSON alone, ReadMoves joins its animations to the
 * bones and picture of another skeleton. Errors thrown on either way are logged and end in a null
 * pointer. Unmultiplied wraps the picture where its colours may need dividing by alpha, which
 * happens when the pixels are read.
 */
#include "engine/motion/Skeleton.h"

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/draw/Texture.h"
#include "engine/motion/skeleton/RigFile.h"

namespace engine {
namespace {

bool LooksPremultiplied(const Pixels& pixels) {
  // In multiplied colours no channel exceeds alpha, so a single pixel with red 200 at alpha 100
  // rules them out.
  return std::ranges::all_of(pixels.data, [](Rgba pixel) {
    return pixel.a == 0 || std::max({pixel.r, pixel.g, pixel.b}) <= pixel.a;
  });
}

// Textures hold colours that are not multiplied by their alpha.
std::shared_ptr<Texture> Unmultiplied(const std::shared_ptr<Texture>& picture, const Atlas& atlas) {
  // A stated false keeps the picture, a stated true always divides, and with nothing stated the
  // pixels decide.
  if (atlas.premultiplied == false) return picture;
  auto plain = std::make_shared<Texture>();
  plain->name = picture->name;
  plain->smooth = picture->smooth;
  // Copies the flag, because the atlas is only a reference and may be gone when the source is
  // read.
  plain->SetSource(picture->Size(), [picture, stated = atlas.premultiplied.has_value()] {
    Pixels pixels = picture->Read();
    if (stated || LooksPremultiplied(pixels)) DivideByAlpha(pixels.data);
    return pixels;
  });
  return plain;
}

// Animations for another skeleton, which they name from where they lie.
std::shared_ptr<Skeleton> ReadMoves(std::string_view json, Assets& assets,
                                    const std::filesystem::path& folder) {
  const Json file = ParseJson(json).value_or(Json());
  const std::string name = TextOf(Member(file, "skeleton", "like"));
  // The name "../hero/base" in the folder "pets/cat" leads to "pets/hero/base".
  const std::string path = (folder / name).lexically_normal();
  // One without an atlas has its bones from yet another, or from itself.
  const bool isWhole = assets.Read(path + ".atlas").has_value();
  // Only a path with an atlas is followed, so files of animations can't lead to one another in a
  // circle.
  const std::shared_ptr<Skeleton> like = isWhole ? assets.Get<Skeleton>(path) : nullptr;
  if (!like) throw std::runtime_error("it has no bones");
  return std::make_shared<Skeleton>(WithAnimations(like->GetRig(), file), like->Picture());
}

}  // namespace

std::shared_ptr<Skeleton> Skeleton::Load(Assets& assets, const std::string& path) {
  const std::optional<std::string> json = assets.Read(path + ".json");
  const std::optional<std::string> atlas = assets.Read(path + ".atlas");
  if (json && atlas) return Read(*json, *atlas, assets.Get<Texture>(path));
  try {
    if (json) return ReadMoves(*json, assets, std::filesystem::path(path).parent_path());
    LogError("There is no skeleton " + path);
  } catch (const std::exception& error) {
    LogError("Can't read the skeleton " + path + ": " + error.what());
  }
  return nullptr;
}

std::shared_ptr<Skeleton> Skeleton::Read(std::string_view json, std::string_view atlasText,
                                         std::shared_ptr<Texture> picture) {
  try {
    // Comes first because the atlas is read against the picture's size.
    if (!picture) throw std::runtime_error("it has no picture");
    std::string error;
    const std::optional<Json> file = ParseJson(json, &error);
    if (!file) throw std::runtime_error(error);
    const Atlas atlas = Atlas::Read(atlasText, picture->Size());
    return std::make_shared<Skeleton>(ReadRig(*file, atlas), Unmultiplied(picture, atlas));
  } catch (const std::exception& error) {
    // The picture itself may be what is lacking, so its name is optional here.
    LogError("Can't read the skeleton " + (picture ? picture->name : "") + ": " + error.what());
    return nullptr;
  }
}

Skeleton::Skeleton(Rig rig, std::shared_ptr<Texture> picture)
    : rig_(std::make_unique<Rig>(std::move(rig))), picture_(std::move(picture)) {}

Skeleton::~Skeleton() = default;

Rect Skeleton::Bounds() const { return rig_->bounds; }

const SkeletonAnimation* Skeleton::Find(std::string_view animation) const {
  const int index = IndexOfNamed(rig_->animations, animation);
  // Points into the rig's own list, so it must not be used after the skeleton is gone.
  return index < 0 ? nullptr : &rig_->animations[index];
}

}  // namespace engine
