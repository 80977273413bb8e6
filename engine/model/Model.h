#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/model/ModelClip.h"
#include "engine/model/ModelMesh.h"

namespace engine {

class SceneObject;

// A glTF file, mirrored into the engine's space: what faces the viewer there does so here.
struct Model {
  static constexpr int kNoParent = -1;

  struct Node {
    std::string name;        // unique in its model
    int parent = kNoParent;  // comes before its children
    Vec3 position{0};
    Quat rotation = kNoRotation;
    Vec3 scale{1};
    std::shared_ptr<ModelMesh> mesh;
    std::vector<int> joints;  // the nodes of its skin
  };

  // `path`.glb or .gltf; files that it names are read from beside it.
  static std::shared_ptr<Model> Load(Assets& assets, const std::string& path);

  // Makes its nodes below `root`, on that object's layer. If it has clips, `root` gets a
  // `ModelAnimation` that knows them.
  void Build(SceneObject& root) const;

  std::vector<Node> nodes;
  std::vector<std::shared_ptr<ModelClip>> clips;
};

}  // namespace engine
