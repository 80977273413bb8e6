/*
 * Loads models and puts them into a scene. Model::Load reads the file and turns an exception into
 * a log line and a null pointer; the loads for a mesh and a clip go through the loaded model and
 * take its first one. Build copies the nodes into scene objects, then ties meshes, joints and
 * clips to them.
 */
#include "engine/model/Model.h"

#include "engine/core/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/model/Gltf.h"
#include "engine/model/MeshRenderer.h"
#include "engine/model/ModelAnimation.h"

namespace engine {

std::shared_ptr<Model> Model::Load(Assets& assets, const std::string& path) {
  try {
    std::optional<std::string> file = assets.Read(path + ".glb");
    if (!file) file = assets.Read(path + ".gltf");
    if (!file) throw std::runtime_error("it is missing");
    // The folder keeps its slash: "props/lamp" gives "props/". Without a slash, npos + 1 is 0 and
    // the folder is empty.
    return std::make_shared<Model>(ReadGltf(*file, assets, path.substr(0, path.rfind('/') + 1)));
  } catch (const std::exception& error) {
    LogError("The model " + path + " can't be read: " + error.what());
    return nullptr;
  }
}

std::shared_ptr<ModelMesh> ModelMesh::Load(Assets& assets, const std::string& path) {
  const std::shared_ptr<Model> model = assets.Get<Model>(path);
  if (!model) return nullptr;
  for (const Model::Node& node : model->nodes)
    if (node.mesh) return node.mesh;
  LogError("The model " + path + " has no mesh");
  return nullptr;
}

std::shared_ptr<ModelClip> ModelClip::Load(Assets& assets, const std::string& path) {
  const std::shared_ptr<Model> model = assets.Get<Model>(path);
  if (!model) return nullptr;
  if (!model->clips.empty()) return model->clips.front();
  LogError("The model " + path + " has no clip");
  return nullptr;
}

void Model::Build(SceneObject& root) const {
  std::vector<SceneObject*> objects;
  for (const Node& node : nodes) {
    // Works because a parent stands before its children: its object is already in the list.
    SceneObject* parent = node.parent == kNoParent ? &root : objects[node.parent];
    SceneObject* object = objects.emplace_back(SceneObject::Make(node.name, parent));
    object->layer = root.layer;
    object->SetLocalPosition(node.position);
    object->SetLocalRotation(node.rotation);
    object->SetLocalScale(node.scale);
  }
  // A second round, since a joint may be a node that comes after the mesh.
  for (size_t i = 0; i < nodes.size(); ++i) {
    if (!nodes[i].mesh) continue;
    MeshRenderer* renderer = objects[i]->Add<MeshRenderer>();
    renderer->mesh = nodes[i].mesh;
    for (const int joint : nodes[i].joints) renderer->joints.push_back(objects[joint]);
  }
  if (clips.empty()) return;
  ModelAnimation* animation = root.GetOrAdd<ModelAnimation>();
  animation->clips.assign(clips.begin(), clips.end());
  // A clip that was chosen before stays.
  if (!animation->clip) animation->clip = clips.front();
}

}  // namespace engine
