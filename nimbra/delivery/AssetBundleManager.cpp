/*
 * Resolves a mapping path to the running platform's address and digest, then turns that into a
 * shared loader whose bundle comes from DownloadManager. DataBase must be set first, since
 * TryToGetPath fails while it is null. Loaders stay listed under their cache name until they are
 * unloaded through this class.
 */
#include "nimbra/delivery/AssetBundleManager.h"

#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/schema/assetbundle.pb.h"

namespace nimbra {

const std::string& ToPlatform(const Assetbundle::Md5& md5, RuntimePlatform platform) {
  // The platform's value is the index, so this order must match RuntimePlatform. The returned
  // reference points into md5.
  const std::string* digests[] = {&md5.ios(), &md5.android(), &md5.standalonewindows()};
  return *digests[static_cast<int>(platform)];
}

std::string ToPlatform(const Assetbundle::PlatformPath& path, const std::string& pathKey,
                       RuntimePlatform platform) {
  constexpr const char* kFolders[] = {"ab_ios_file/", "ab_android_file/", "ab_windows_file/"};
  // At index 1, digest d1 and key a/b give ab_android_file/d1/a/b.
  return kFolders[static_cast<int>(platform)] + ToPlatform(path.md5(), platform) + "/" + pathKey;
}

std::string GetURL(const Assetbundle::ABMappingFile& data, const std::string& pathKey) {
  const auto entry = data.files().find(pathKey);
  if (entry != data.files().end()) return data.prefix() + ToPlatform(entry->second, pathKey);
  PrintError("No foun path {0}", pathKey);
  return {};
}

bool AssetBundleManager::TryToGetPath(const std::string& path, std::string& url,
                                      std::string& md5) const {
  // Cleared first, so a false result leaves both outputs empty.
  url.clear();
  md5.clear();
  if (path.empty()) {
    PrintError("Path is empty");
    return false;
  }
  if (!DataBase) return false;
  const auto entry = DataBase->files().find(path);
  if (entry == DataBase->files().end()) {
    PrintError("{0} No found in database", path);
    return false;
  }
  url = GetURL(*DataBase, path);
  md5 = ToPlatform(entry->second.md5());
  return true;
}

UrlParser AssetBundleManager::GetPathURL(const std::string& path) const {
  std::string url, md5;
  return TryToGetPath(path, url, md5) ? UrlParser(url, path, md5) : UrlParser();
}

AssetBundleManager::Loader AssetBundleManager::GetLoader(const UrlParser& path) {
  if (path.IsEmpty()) {
    PrintError("load an empty resources");
    return nullptr;
  }
  Loader& loader = loaders_[path.FileName()];
  if (!loader) loader = std::make_shared<AssetLoader>(path, nullptr);
  // An empty loader asks again on each call, and whoever already holds it then sees the bundle
  // too.
  if (loader->IsEmpty()) loader->ab = DownloadManager::S().GetAssetBundleByUrl(path);
  return loader;
}

void AssetBundleManager::Forget(const std::vector<Loader>& loaders, bool withObjects) {
  // A loader that was unloaded before may have a successor under its name, which stays.
  std::erase_if(loaders_,
                [&](const auto& entry) { return std::ranges::count(loaders, entry.second); });
  // Works from the given list, so loaders that have already left the map are unloaded too.
  AssetLoader::TryToUnload(withObjects, loaders);
}

void AssetBundleManager::UnloadAll() {
  // The map is emptied before the first unload; anyone still holding a loader finds it empty
  // afterwards.
  for (const auto& [name, loader] : std::exchange(loaders_, {})) loader->Unload(false);
}

}  // namespace nimbra
