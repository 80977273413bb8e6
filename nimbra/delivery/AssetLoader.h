#pragma once

#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/core/TypeName.h"
#include "engine/io/Bundle.h"
#include "nimbra/Engine.h"
#include "nimbra/framework/UrlParser.h"

namespace nimbra {

// A bundle's main asset on its way: await it, then take `Asset()`.
template <class T>
class AssetLoaderRequest {
 public:
  // A scene object is a template to `Clone`; anything else is shared by count.
  using Held = std::conditional_t<std::is_same_v<T, SceneObject>, Ref<T>, std::shared_ptr<T>>;

  AssetLoaderRequest() = default;  // of an empty loader
  explicit AssetLoaderRequest(Held asset) : asset_(std::move(asset)), askedIn_(Now().frame) {}

  bool isDone() const { return Now().frame > askedIn_; }
  bool keepWaiting() const { return !isDone(); }
  Wait operator co_await() const { return isDone() ? Wait() : NextFrame(); }

  Held Asset() const {
    if (askedIn_ >= 0 && !asset_) LogError("No found asset as " + TypeName<T>());
    return asset_;
  }

 private:
  Held asset_;
  int64_t askedIn_ = -1;
};

// One bundle of the cache.
//
//   const auto request = loader->LoadAssetAsync<SceneObject>();
//   co_await request;
//   if (SceneObject* model = request.Asset()) model->Clone(parent);
class AssetLoader {
 public:
  AssetLoader(const UrlParser& path, std::shared_ptr<Bundle> bundle)
      : Path(path.FileName()), Name(path.Name()), ab(std::move(bundle)) {}

  bool IsEmpty() const { return !ab; }

  template <class T = SceneObject>
  AssetLoaderRequest<T> LoadAssetAsync() const {
    if (!ab) return {};
    if constexpr (std::is_same_v<T, SceneObject>) {
      return AssetLoaderRequest<T>(ab->Template(Name));
    } else {
      return AssetLoaderRequest<T>(ab->Get<T>(Name));
    }
  }

  void Unload(bool all) {
    if (ab) std::exchange(ab, nullptr)->Unload(all);
  }
  static void TryToUnload(bool all, const std::vector<std::shared_ptr<AssetLoader>>& loaders) {
    for (const auto& loader : loaders)
      if (loader) loader->Unload(all);
  }

  const std::string Path;  // its cache name
  const std::string Name;  // of its main asset
  std::shared_ptr<Bundle> ab;
};

}  // namespace nimbra
