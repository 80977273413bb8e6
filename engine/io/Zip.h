#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct zip;

namespace engine {

// A zip archive, open for reading.
class ZipArchive {
 public:
  // Null and a line in the log when the file is missing or no archive.
  static std::unique_ptr<ZipArchive> Open(const std::filesystem::path& file);
  ZipArchive(const ZipArchive&) = delete;
  ~ZipArchive();

  // In the archive's order. They are whatever its maker wrote: check one before using it as a path.
  std::vector<std::string> Names() const;
  // Nothing if there is no such entry; also, with a line in the log, if it is damaged or absurdly
  // big.
  std::optional<std::string> Read(const std::string& name) const;

 private:
  explicit ZipArchive(zip* archive) : archive_(archive) {}

  zip* archive_;
};

struct ZipEntry {
  std::string name;
  std::string bytes;
};

// Writes an archive whose entries are stored as they are; false and a line in the log if it can't.
bool WriteZip(const std::filesystem::path& file, const std::vector<ZipEntry>& entries);

}  // namespace engine
