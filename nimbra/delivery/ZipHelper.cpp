/*
 * Reads a whole folder into memory and writes it as one archive. No archive is begun unless the
 * walk and every read have succeeded.
 */
#include "nimbra/delivery/ZipHelper.h"

#include <algorithm>

#include "engine/io/Files.h"
#include "engine/io/Zip.h"
#include "nimbra/framework/Logger.h"

namespace nimbra::ZipHelper {
namespace {

namespace fs = std::filesystem;

bool CreateZipFiles(const fs::path& folder, std::vector<ZipEntry>& entries) {
  std::error_code error;
  for (fs::recursive_directory_iterator file(folder, error), end; !error && file != end;
       file.increment(error)) {
    if (!FileExists(*file)) continue;
    std::optional<std::string> bytes = ReadFile(*file);
    if (!bytes) return false;
    entries.push_back({file->path().lexically_relative(folder), std::move(*bytes)});
  }
  // Directory iteration has no fixed order, so sorting by name keeps the order of entries the same
  // for the same files.
  std::ranges::sort(entries, {}, &ZipEntry::name);
  return !error;
}

}  // namespace

bool CreateZip(const fs::path& sourceFilePath, const fs::path& destinationZipFilePath) {
  std::vector<ZipEntry> entries;
  if (CreateZipFiles(sourceFilePath, entries)) return WriteZip(destinationZipFilePath, entries);
  PrintError("Can't read all of {0}", sourceFilePath);
  return false;
}

}  // namespace nimbra::ZipHelper
