#pragma once

#include <string>

#include "nimbra/framework/XSingleton.h"

namespace nimbra {

// Unpacks the bundles that the app ships with into the cache, once for each version of the app.
class ZipFileManager : public XSingleton<ZipFileManager> {
 public:
  RoutineHandle BeginChecked();
  // If it opens the loading screen, it leaves it open for the course's scene.
  Routine CheckZipFileVersion(std::string version);
};

}  // namespace nimbra
