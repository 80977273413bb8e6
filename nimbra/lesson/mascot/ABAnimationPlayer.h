#pragma once

#include <memory>
#include <string>

#include "nimbra/Engine.h"

namespace engine {
struct ModelClip;
}

namespace nimbra {

class AssetLoader;

// Shows a skin off: the model on its object idles, and does its action, with its item, when asked.
class ABAnimationPlayer : public Component {
 public:
  // Three mapping paths, fetched in this order up to the first that is empty or can't be had.
  RoutineHandle LoadAnimation(std::string idle, std::string anis, std::string anItem);
  void PlayAn();

 private:
  using Clip = std::shared_ptr<const ModelClip>;

  void OnEnable() override;
  Routine Load(std::string idle, std::string ani, std::string anItem);
  static Routine Fetch(std::string path, std::shared_ptr<AssetLoader>& loader,
                       Ref<SceneObject>& asset);
  static Routine FetchClip(std::string path, Clip& clip);
  void PlayIdle();

  Clip idle_, action_;
  RoutineHandle backToIdle_;
  Ref<SceneObject> anItemRes;
  Ref<SceneObject> lastObj;
};

}  // namespace nimbra
