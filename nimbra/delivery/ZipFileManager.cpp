/*
 * Copies the shipped archive into the cache, unpacks it there entry by entry, and then records the
 * app version. A matching record ends the routine at once, so the work is done again only when the
 * version differs or an earlier run did not finish. Store writes each entry with its digest beside
 * it, and the loading panel, if it opened, follows the share of entries done.
 */
#include "nimbra/delivery/ZipFileManager.h"

#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "engine/io/Zip.h"
#include "nimbra/delivery/DownloadFile.h"
#include "nimbra/delivery/FileUtil.h"
#include "nimbra/delivery/screens/DownloadPanel.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Md5Tool.h"
#include "nimbra/host/IPlatformAdapter.h"

namespace nimbra {
namespace {

namespace fs = std::filesystem;

constexpr char kVersionFile[] = "__VERSION_FILE.version";
constexpr char kArchive[] = "assetbundles.zip";

// False when it is worth another try.
bool Store(const std::string& name, const std::string& bytes, const fs::path& root) {
  const std::optional<fs::path> place = Below(root, name);
  if (!place || Contains(name, "/")) {
    PrintError("The archive's entry {0} is no name of a cached file", name);
    return true;
  }
  const fs::path sideFile = DownloadFile::Md5PathOf(*place);
  // The old digest goes first and the new one comes last, so an interruption leaves a file without
  // a digest rather than with one of other bytes.
  if (DeleteFile(sideFile) && WriteFile(*place, bytes) &&
      WriteFile(sideFile, Md5Tool::GetMd5Hash(bytes))) {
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

  const std::string shippedArchive = Platform().GetStreamingPath() + "/" + kArchive;
  // Only a plain path can be looked up beforehand; for an address, a missing archive shows in the
  // transfer.
  const bool isPath = !Contains(shippedArchive, "://");
  if (isPath && !FileExists(shippedArchive))
    co_return Print("No archive is shipped: {0}", shippedArchive);

  const Ref<DownloadPanel> panel = DownloadPanel::Open();
  if (panel) {
    const RoutineHandle shown = panel->ShowType(LoadUIType::UnZip);
    // ShowType leaves the text empty, so zero is set again to bring up the label for unpacking.
    panel->SetProgress(0);
    co_await shown;
  }

  // The archive may lie where it can only be read from end to end, as inside the app's package.
  const fs::path copy = root / kArchive;
  HttpRequest request = FileUtil::RequestFor(shippedArchive);
  request.saveAs = copy;
  const HttpTransfer shipped = HttpSend(request);
  co_await shipped;
  if (shipped.Succeeded()) Print("Download:{0}", shipped.BytesReceived());
  if (!shipped.Keep()) co_return PrintError("{0}: {1}", shipped.Url(), shipped.Error());
  Print("Save File To:{0}", copy);
  Print("ZipPath:{0}", copy);
  co_await Seconds(0.2);

  const bool whole = co_await Unpack(copy, panel);
  // Only now: an unpacking that was cut short is done again.
  if (whole && !WriteFile(root / kVersionFile, version))
    PrintError("Can't write {0}", kVersionFile);
  // The copy goes even after a failed unpacking, as the next try makes a new one.
  if (DeleteFile(copy)) Print("Deleted:{0}", copy);
}

RoutineOf<bool> ZipFileManager::Unpack(fs::path copy, Ref<DownloadPanel> panel) {
  Print("Beigin Unzip file:{0}", copy);
  const std::unique_ptr<ZipArchive> archive = ZipArchive::Open(copy);
  if (!archive) co_return false;

  const std::vector<std::string> names = archive->Names();
  int64_t room = mostBytes;
  bool allStored = true;
  for (size_t done = 0; const std::string& name : names) {
    Print("Entry Name:{0}", name);
    {
      const std::optional<std::string> bytes = archive->Read(name);
      if (!bytes) co_return false;
      // The limit counts unpacked bytes, and a sum that equals it still passes.
      if ((room -= std::ssize(*bytes)) < 0) {
        PrintError("The archive is far too big");
        co_return false;
      }
      // Store runs even after an earlier failure: the remaining entries are still written, but the
      // result stays false.
      allStored &= Store(name, *bytes, copy.parent_path());
    }
    co_await NextFrame();
    if (panel) panel->SetProgress(static_cast<float>(++done) / names.size());
  }
  co_await NextFrame();
  if (panel) panel->SetProgress(1);
  co_return allStored;
}

}  // namespace nimbra
