/*
 * Serves files out of one zip archive and remembers the objects made from it, so that Unload can
 * destroy them as well.
 */
#include "engine/io/Bundle.h"

#include "engine/io/Zip.h"
#include "engine/screen/Screen.h"

namespace engine {

std::shared_ptr<Bundle> Bundle::Open(const std::filesystem::path& file) {
  std::unique_ptr<ZipArchive> archive = ZipArchive::Open(file);
  // make_shared can't reach the private constructor.
  return std::shared_ptr<Bundle>(archive ? new Bundle(std::move(archive)) : nullptr);
}

Bundle::Bundle(std::unique_ptr<ZipArchive> archive) : archive_(std::move(archive)) {}

Bundle::~Bundle() { Unload(false); }

std::optional<std::string> Bundle::Read(const std::string& path) {
  return archive_ ? archive_->Read(path) : std::nullopt;
}

SceneObject* Bundle::Template(const std::string& name) {
  Ref<SceneObject>& kept = templates_[name];
  // Templates made earlier are still handed out once the archive is closed, but no new ones are
  // made.
  if (kept || !archive_) return kept;
  if (!shelf_) {
    shelf_ = SceneObject::Make("Bundle " + name);
    shelf_->persistent = true;
    shelf_->SetActive(false);
  }
  return kept = engine::Instantiate(name, shelf_, *this);
}

SceneObject* Bundle::Instantiate(const std::string& name, SceneObject* parent) {
  std::erase(made_, nullptr);
  return made_.emplace_back(engine::Instantiate(name, parent, *this)).Get();
}

void Bundle::Unload(bool withObjects) {
  archive_.reset();
  if (shelf_) shelf_->persistent = false;
  if (!withObjects) return;
  if (shelf_) shelf_->Destroy();
  // The list is emptied before the first Destroy, so a call that comes back here finds nothing to
  // destroy twice.
  for (const Ref<SceneObject>& object : std::exchange(made_, {}))
    if (object) object->Destroy();
}

}  // namespace engine
