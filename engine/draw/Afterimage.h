#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"

namespace engine {

class Texture;

// What a part of the screen showed last: see `Dissolve`. It is drawn as if it lay right above the
// part, yet stands alone at the top of the scene.
class Afterimage final : public Component {
 public:
  using All = std::vector<Afterimage*>;  // a service of the stage

  // `picture` is null if nothing was seen; `pixels` counts from the bottom left of the screen.
  void Replace(SceneObject& part, std::shared_ptr<Texture> picture, const Rect& pixels);
  void CoverScreen(std::shared_ptr<Texture> picture);

  bool IsOf(const SceneObject& part) const { return part_ == &part; }
  bool CoversScreenSince(int64_t frame) const { return coversScreenSince_ == frame; }
  bool IsWithin(const SceneObject& ancestor) const;
  bool HasPlace() const { return hasParent_; }  // else it is a canvas of its own
  // Whether it is drawn among the children of `parent` just before `next`, or last if that is null.
  bool LiesBefore(const SceneObject* next, const SceneObject& parent) const;
  float Arrival() const;  // how much is seen of what the part shows now: 0..1

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;
  SceneObject& Lay(std::shared_ptr<Texture> picture);

  Ref<SceneObject> part_, parent_;
  Refs<SceneObject> followers_;  // the siblings that were drawn after the part
  Ref<SceneObject> picture_;
  bool hasParent_ = false;
  int64_t coversScreenSince_ = -1;
  float progress_ = 0;
};

}  // namespace engine
