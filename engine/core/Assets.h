#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>

namespace engine {

// A place that screens, pictures, sounds and models are loaded from by path: the built-in
// resources, or a bundle. What is loaded is shared for as long as somebody holds it.
class Assets {
 public:
  virtual ~Assets() = default;

  // A file's bytes; the path has its extension.
  virtual std::optional<std::string> Read(const std::string& path) = 0;

  // An asset type offers `static std::shared_ptr<T> Load(Assets&, const std::string& path)`, adds
  // its own extension, and gives null with a line in the log when the file is missing or broken.
  template <class T>
  std::shared_ptr<T> Get(const std::string& path) {
    std::weak_ptr<void>& kept = loaded_[{typeid(T), path}];
    if (std::shared_ptr<void> asset = kept.lock()) return std::static_pointer_cast<T>(asset);
    std::shared_ptr<T> asset = T::Load(*this, path);
    kept = asset;
    return asset;
  }

 private:
  std::map<std::pair<std::type_index, std::string>, std::weak_ptr<void>> loaded_;
};

// What the system ships: the stage's resources folder.
class Resources final : public Assets {
 public:
  std::optional<std::string> Read(const std::string& path) override;

  // Where a file lies, for what is streamed; nothing if it is missing or outside the folder.
  std::optional<std::filesystem::path> Locate(const std::string& path) const;

  // Puts a file before the folder's own: how a test brings its screen.
  void Define(const std::string& path, std::string bytes) { defined_[path] = std::move(bytes); }

 private:
  std::map<std::string, std::string> defined_;
};

Resources& BuiltIn();

}  // namespace engine
