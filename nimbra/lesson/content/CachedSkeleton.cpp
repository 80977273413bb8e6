#include "nimbra/lesson/content/CachedSkeleton.h"

#include "engine/draw/Texture.h"
#include "engine/io/Files.h"
#include "engine/motion/Skeleton.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {

std::shared_ptr<Skeleton> CreateSDA(const std::string& atlasUrl, const std::string& pngUrl,
                                    const std::string& jsonUrl, PictureFilter filter) {
  const std::string fileName = pngUrl.substr(pngUrl.rfind('/') + 1);
  // With the cache's stand-in picture it would play unseen, in place of the still picture.
  if (!Contains(fileName, ".") || !FileExists(DownloadManager::GetFilePath(pngUrl))) {
    PrintError("No picture for a skeleton: {0}", pngUrl);
    return nullptr;
  }

  DownloadManager& cache = DownloadManager::S();
  const std::shared_ptr<Texture> picture = cache.GetDownloadedImage(pngUrl);
  picture->name = fileName.substr(0, fileName.rfind('.'));
  picture->smooth = filter == PictureFilter::Smooth;
  return Skeleton::Read(cache.GetDownloadedText(jsonUrl), cache.GetDownloadedText(atlasUrl),
                        picture);
}

}  // namespace nimbra
