#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Assets.h"
#include "engine/core/SceneObject.h"

namespace engine {

class ZipArchive;

// Assets that come as one file: a zip archive laid out like the resources folder. Its main object
// is the screen that is named like the file ("Mia.xml" in "Mia.bundle"); the paths in that screen
// name the bundle's own pictures, models and clips, which `Get<T>(path)` loads as well.
//
// The build packs every source folder "NAME.bundle/" into a file of that name.
class Bundle final : public Assets {
 public:
  // Null and a line in the log when the file is missing or broken.
  static std::shared_ptr<Bundle> Open(const std::filesystem::path& file);
  ~Bundle() override;

  std::optional<std::string> Read(const std::string& path) override;

  // The screen `name` as a template to read or `Clone`: it is not shown, so none of its components
  // runs. It lasts while the bundle is open, and then until the scene changes. Null without it.
  SceneObject* Template(const std::string& name);
  // New objects of the screen `name`.
  SceneObject* Instantiate(const std::string& name, SceneObject* parent = nullptr);

  // Closes the file; `withObjects` also destroys all that the two calls above have made. Pictures,
  // models and clips last as long as somebody holds them.
  void Unload(bool withObjects);

 private:
  explicit Bundle(std::unique_ptr<ZipArchive> archive);

  std::unique_ptr<ZipArchive> archive_;
  Ref<SceneObject> shelf_;  // the hidden parent of the templates
  std::map<std::string, Ref<SceneObject>> templates_;
  Refs<SceneObject> made_;
};

}  // namespace engine
