#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "nimbra/delivery/AssetLoader.h"
#include "nimbra/delivery/RuntimePlatform.h"
#include "nimbra/framework/UrlParser.h"
#include "nimbra/framework/XSingleton.h"
#include "nimbra/schema/Messages.h"

namespace Zuvo::Proto::Assetbundle {
class Md5;
class PlatformPath;
}  // namespace Zuvo::Proto::Assetbundle

namespace nimbra {

// Turns mapping paths into the addresses of bundles, and keeps the open ones.
class AssetBundleManager : public XSingleton<AssetBundleManager> {
 public:
  using Loader = std::shared_ptr<AssetLoader>;

  std::shared_ptr<const Assetbundle::ABMappingFile> DataBase;  // null until a course has started

  bool TryToGetPath(const std::string& path, std::string& url, std::string& md5) const;
  UrlParser GetPathURL(const std::string& path) const;  // an empty one for an unknown path

  // Null for an empty address; an empty loader while the cached file can't be opened.
  Loader GetLoader(const UrlParser& path);
  Loader GetLoaderByPath(const std::string& path) { return GetLoader(GetPathURL(path)); }

  // Null loaders are passed over.
  void Unload(const std::vector<Loader>& loaders) { Forget(loaders, false); }
  void UnloadForce(const std::vector<Loader>& loaders) { Forget(loaders, true); }  // with objects
  void UnloadAll();

 private:
  void Forget(const std::vector<Loader>& loaders, bool withObjects);

  std::map<std::string, Loader> loaders_;  // by cache name
};

// The digest for the running platform.
const std::string& ToPlatform(const Assetbundle::Md5& md5,
                              RuntimePlatform platform = kRuntimePlatform);
// A bundle's address without the mapping's prefix, and with it (empty for an unknown key).
std::string ToPlatform(const Assetbundle::PlatformPath& path, const std::string& pathKey,
                       RuntimePlatform platform = kRuntimePlatform);
std::string GetURL(const Assetbundle::ABMappingFile& data, const std::string& pathKey);

}  // namespace nimbra
