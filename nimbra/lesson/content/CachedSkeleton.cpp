/*
 * Builds a skeleton from an atlas, a picture and a JSON file held by the download cache, checking
 * the atlas and the picture before the JSON is fetched, and gives null when they make none.
 */
#include "nimbra/lesson/content/CachedSkeleton.h"

#include "engine/draw/Texture.h"
#include "engine/motion/Skeleton.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {

std::shared_ptr<Skeleton> CreateSDA(const std::string& atlasUrl, const std::string& pngUrl,
                                    const std::string& jsonUrl) {
  DownloadManager& cache = DownloadManager::S();
  const std::shared_ptr<Texture> picture = cache.GetDownloadedImage(pngUrl);
  const std::string atlas = cache.GetDownloadedText(atlasUrl);
  const std::string fileName = pngUrl.substr(WithoutQuery(pngUrl).rfind('/') + 1);

  // The cache's empty forms would make a skeleton that plays unseen, in place of a still picture.
  if (atlas.empty() || picture->Size() == glm::ivec2(1) || !Contains(fileName, ".")) {
    PrintError("No atlas or picture for the skeleton {0}", jsonUrl);
    return nullptr;
  }
  picture->name = fileName.substr(0, fileName.rfind('.'));
  const std::string json = cache.GetDownloadedText(jsonUrl);
  std::shared_ptr<Skeleton> skeleton = Skeleton::Read(json, atlas, picture);
  // Text that arrived but gave no skeleton may be damaged in either file, so both are dropped from
  // the cache. An empty JSON drops neither.
  if (!skeleton && !json.empty()) {
    for (const std::string& url : {atlasUrl, jsonUrl}) cache.DropDamaged(cache.GetFilePath(url));
  }
  return skeleton;
}

}  // namespace nimbra
