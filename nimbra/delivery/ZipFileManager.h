#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

#include "nimbra/framework/XSingleton.h"

namespace nimbra {

class DownloadPanel;

// Unpacks the bundles that the app ships with into the cache, once for each version of the app.
class ZipFileManager : public XSingleton<ZipFileManager> {
 public:
  RoutineHandle BeginChecked();
  // If it opens the loading screen, it leaves it open for the course's scene.
  Routine CheckZipFileVersion(std::string version);

  int64_t mostBytes = int64_t{1} << 30;  // of all entries: a small archive can fill any disk

 private:
  // Whether all of it lies in the cache now.
  RoutineOf<bool> Unpack(std::filesystem::path copy, Ref<DownloadPanel> panel);
};

}  // namespace nimbra
