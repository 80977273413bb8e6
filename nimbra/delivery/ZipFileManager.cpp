#include "nimbra/delivery/ZipFileManager.h"

#include "engine/io/Files.h"
#include "engine/io/Zip.h"
#include "nimbra/delivery/DownloadFile.h"
#include "nimbra/delivery/screens/DownloadPanel.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Md5Tool.h"
#include "nimbra/host/IPlatformAdapter.h"

namespace nimbra {
namespace {

namespace fs = std::filesystem;

constexpr char kVersionFile[] = "__VERSION_FILE.version";
constexpr char kArchive[] = "assetbundles.zip";

// False when the rest is not worth trying.
bool Unpack(const ZipArchive& archive, const std::string& name, const fs::path& root) {
  Print("Entry Name:{0}", name);
  const std::optional<fs::path> place = Below(root, name);
  if (!place || Contains(name, "/")) {
    PrintError("The archive's entry {0} is no name of a cached file", name);
    return true;
  }
  const std::optional<std::string> bytes = archive.Read(name);
  if (!bytes) return false;

  const fs::path sideFile = DownloadFile::Md5PathOf(*place);
  if (DeleteFile(sideFile) && WriteFile(*place, *bytes) &&
      WriteFile(sideFile, Md5Tool::GetMd5Hash(*bytes))) {
    Print("Unpacked file {0}", name);
    return true;
  }
  PrintError("Can't write {0}", *place);
  return false;
}

}  // namespace

RoutineHandle ZipFileManager::BeginChecked() {
  return StartRoutine(CheckZipFileVersion(Platform().GetAppVersion()));
}

Routine ZipFileManager::CheckZipFileVersion(std::string version) {
  const fs::path root = Platform().GetCachePath();
  if (const std::optional<std::string> local = ReadFile(root / kVersionFile)) {
    Print("Version:{0} local:{1}", version, *local);
    if (*local == version) co_return;
  }

  const Ref<DownloadPanel> panel = DownloadPanel::Open();
  if (panel) co_await panel->ShowType(LoadUIType::UnZip);

  const fs::path shipped = fs::path(Platform().GetStreamingPath()) / kArchive;
  const std::unique_ptr<ZipArchive> archive = ZipArchive::Open(shipped);
  if (!archive) co_return;
  Print("Beigin Unzip file:{0}", shipped);

  const std::vector<std::string> names = archive->Names();
  for (size_t done = 0; done < names.size();) {
    if (!Unpack(*archive, names[done++], root)) co_return;
    co_await NextFrame();
    if (panel) panel->SetProgress(static_cast<float>(done) / names.size());
  }
  co_await NextFrame();
  if (panel) panel->SetProgress(1);
  // Last of all: an unpacking that was cut short is done again.
  if (!WriteFile(root / kVersionFile, version)) PrintError("Can't write {0}", kVersionFile);
}

}  // namespace nimbra
