#pragma once

#include <filesystem>

namespace nimbra::ZipHelper {

// Stores every file below the folder in a new archive, named by its path from that folder.
bool CreateZip(const std::filesystem::path& sourceFilePath,
               const std::filesystem::path& destinationZipFilePath);

}  // namespace nimbra::ZipHelper
