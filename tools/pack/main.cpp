#include <zip.h>

#include <cstdio>
#include <filesystem>

namespace {

// 1 January 2020, 00:00, as an archive writes it: the files' own times would change its digest.
constexpr zip_uint16_t kDate = (2020 - 1980) << 9 | 1 << 5 | 1;
constexpr zip_uint32_t kPlainFile = 0100644u << 16;

bool Add(zip_t* archive, const std::filesystem::path& folder, const char* name) {
  zip_source_t* source = zip_source_file(archive, (folder / name).c_str(), 0, -1);
  const zip_int64_t index = source ? zip_file_add(archive, name, source, ZIP_FL_ENC_UTF_8) : -1;
  return index >= 0 && zip_file_set_dostime(archive, index, 0, kDate, 0) == 0 &&
         zip_file_set_external_attributes(archive, index, 0, ZIP_OPSYS_UNIX, kPlainFile) == 0;
}

int Fail(const char* file, const char* why) {
  std::fprintf(stderr, "%s: %s\n", file, why);
  return 1;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 4) return Fail("usage", "nimbra-pack ARCHIVE FOLDER NAME...");
  const char* file = arguments[1];
  zip_t* archive = zip_open(file, ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  if (!archive) return Fail(file, "can't be made");
  for (int i = 3; i < count; ++i) {
    if (!Add(archive, arguments[2], arguments[i])) return Fail(arguments[i], zip_strerror(archive));
  }
  return zip_close(archive) == 0 ? 0 : Fail(file, zip_strerror(archive));
}
