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
  struct Asset {
    std::shared_ptr<AssetLoader> loader;
    Ref<SceneObject> content;
  };

  void OnEnable() override;
  Routine Load(std::string idle, std::string ani, std::string anItem);
  static RoutineOf<Asset> Fetch(std::string path);
  static RoutineOf<Clip> FetchClip(std::string path);
  void PlayIdle();

  Clip idle_, action_;
  RoutineHandle backToIdle_;
  Ref<SceneObject> anItemRes;
  Ref<SceneObject> lastObj;
};

}  // namespace nimbra
