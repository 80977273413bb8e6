#include "engine/io/Zip.h"

#include <zip.h>

#include "engine/core/Log.h"
#include "engine/io/Files.h"

namespace engine {
namespace {

constexpr zip_uint64_t kBiggestEntry = 256 << 20;
constexpr size_t kFirstPiece = 1 << 20;

// The library writes no file for an archive without entries; this is its closing record alone.
constexpr char kEmptyArchive[22] = "PK\x05\x06";

zip_t* OpenFile(const std::filesystem::path& file, int flags) {
  int code = 0;
  if (zip_t* archive = zip_open(file.c_str(), flags, &code)) return archive;
  zip_error_t error;
  zip_error_init_with_code(&error, code);
  LogError("Can't open the archive " + file.string() + ": " + zip_error_strerror(&error));
  zip_error_fini(&error);
  return nullptr;
}

bool Store(zip_t* archive, const ZipEntry& entry) {
  zip_source_t* source = zip_source_buffer(archive, entry.bytes.data(), entry.bytes.size(), 0);
  const zip_int64_t index = zip_file_add(archive, entry.name.c_str(), source, ZIP_FL_ENC_GUESS);
  if (index < 0) zip_source_free(source);
  return index >= 0 && zip_set_file_compression(archive, index, ZIP_CM_STORE, 0) == 0;
}

}  // namespace

std::unique_ptr<ZipArchive> ZipArchive::Open(const std::filesystem::path& file) {
  zip_t* archive = OpenFile(file, ZIP_RDONLY);
  return std::unique_ptr<ZipArchive>(archive ? new ZipArchive(archive) : nullptr);
}

ZipArchive::~ZipArchive() { zip_discard(archive_); }

std::vector<std::string> ZipArchive::Names() const {
  std::vector<std::string> names;
  for (zip_int64_t i = 0, count = zip_get_num_entries(archive_, 0); i < count; ++i) {
    if (const char* name = zip_get_name(archive_, i, 0)) names.emplace_back(name);
  }
  return names;
}

std::optional<std::string> ZipArchive::Read(const std::string& name) const {
  zip_stat_t facts;
  if (zip_stat(archive_, name.c_str(), 0, &facts) != 0) return {};
  const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> entry(
      facts.size <= kBiggestEntry ? zip_fopen_index(archive_, facts.index, 0) : nullptr,
      zip_fclose);
  // Piece by piece, for the stated size may be a lie. The checksum is compared only by the read
  // that finds the end.
  std::string bytes;
  while (entry && bytes.size() <= facts.size) {
    const size_t had = bytes.size();
    bytes.resize(std::min<size_t>(std::max(2 * had, kFirstPiece), facts.size + 1));
    const zip_int64_t count = zip_fread(entry.get(), &bytes[had], bytes.size() - had);
    bytes.resize(had + std::max<zip_int64_t>(count, 0));
    if (count == 0 && had == facts.size) return bytes;
    if (count <= 0) break;
  }
  LogError("The archive's entry " + name + " is damaged or too big");
  return {};
}

bool WriteZip(const std::filesystem::path& file, const std::vector<ZipEntry>& entries) {
  if (entries.empty()) return WriteFile(file, {kEmptyArchive, sizeof kEmptyArchive});
  zip_t* archive = OpenFile(file, ZIP_CREATE | ZIP_TRUNCATE);
  if (!archive) return false;
  bool stored = true;
  for (const ZipEntry& entry : entries) stored = stored && Store(archive, entry);
  if (stored && zip_close(archive) == 0) return true;
  LogError("Can't write the archive " + file.string() + ": " + zip_strerror(archive));
  zip_discard(archive);
  return false;
}

}  // namespace engine
