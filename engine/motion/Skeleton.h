#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Assets.h"
#include "engine/core/Math.h"

namespace engine {

class Texture;
struct Rig;
struct SkeletonAnimation;

struct SkeletonEvent {
  float time = 0;
  std::string name;
  int number = 0;
  float amount = 0;
  std::string text;
};

// A 2D character: bones, the pictures on them and its animations. Any number of views share one.
class Skeleton {
 public:
  // `path`.json, .atlas and .png; or a JSON file alone, with animations for the skeleton that its
  // `"skeleton": {"like": "../Mascot/Zibbo"}` names.
  static std::shared_ptr<Skeleton> Load(Assets& assets, const std::string& path);
  // From the contents of those files. Null, with a line in the log, when they make no skeleton.
  static std::shared_ptr<Skeleton> Read(std::string_view json, std::string_view atlas,
                                        std::shared_ptr<Texture> picture);

  Skeleton(Rig rig, std::shared_ptr<Texture> picture);
  ~Skeleton();

  Rect Bounds() const;  // of the resting pose
  const std::shared_ptr<Texture>& Picture() const { return picture_; }
  const SkeletonAnimation* Find(std::string_view animation) const;
  const Rig& GetRig() const { return *rig_; }

 private:
  std::unique_ptr<const Rig> rig_;
  std::shared_ptr<Texture> picture_;
};

}  // namespace engine
