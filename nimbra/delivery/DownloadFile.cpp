#include "nimbra/delivery/DownloadFile.h"

#include <unistd.h>

#include <algorithm>
#include <fstream>

#include "engine/io/Bundle.h"
#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/delivery/RuntimePlatform.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Md5Tool.h"

namespace nimbra {
namespace {

constexpr size_t kBeginning = 1 << 10;  // of a file, to see what it is
constexpr int kArrivalsOfWhatIsMeant = 3;

// Of a picture, as the server sends it.
int MaxWidth() {
  if (kRuntimePlatform != RuntimePlatform::IPhone) return 1024;
  const double gigabytes = 1.0 * sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGESIZE) / (1 << 30);
  return gigabytes < 1.8 ? 512 : 1024;
}

bool NamesPicture(const std::string& url) {
  const std::string lower = ToLower(url);
  return lower.find(".png", 1) != lower.npos || lower.find(".jpg", 1) != lower.npos;
}

// Where a network asks for a login first, its page comes in place of every file. No file of a
// course is a page.
bool IsWebPage(std::string_view beginning) {
  const auto text = Trim(WithoutByteOrderMark(Trim(beginning)));
  if (!text.starts_with('<')) return false;  // most are sounds and pictures, and large
  const std::string page = ToLower(text);
  if (Contains(page, "<html")) return true;  // perhaps after a comment
  constexpr std::string_view kBeginnings[] = {"<!doctype html", "<head", "<meta", "<script"};
  return std::ranges::any_of(kBeginnings, [&](auto begin) { return page.starts_with(begin); });
}

// Of no byte, or of zeros alone.
bool IsBlank(std::string_view beginning) {
  return beginning.find_first_not_of('\0') == beginning.npos;
}

uint64_t BigEndian(std::string_view bytes) {
  uint64_t number = 0;
  for (const char byte : bytes) number = number << 8 | static_cast<uint8_t>(byte);
  return number;
}

// An MP4 file is a row of boxes, each with its length and its kind in front. A player would show
// the one that was cut short until there.
bool IsCutFilm(std::istream& file, uint64_t size) {
  for (uint64_t box = 0; box < size;) {
    std::string head(16, '\0');
    file.clear();
    file.seekg(box).read(head.data(), head.size());
    uint64_t length = BigEndian(head.substr(0, 4));
    if (length == 1) length = BigEndian(head.substr(8));
    if (length < 8) return false;  // the last one need not tell
    if (length > size - box) return true;
    box += length;
  }
  return false;
}

}  // namespace

DownloadFile::DownloadFile(UrlParser url)
    : URLParser(std::move(url)), SavePath(DownloadManager::GetFilePath(URLParser)) {
  if (!URLParser.MD5().empty()) CheckMD5(URLParser.MD5());
  Load = !olderDigest && IsExisitLocal();
  IsImage = NamesPicture(URLParser.OrginURL());
  if (IsImage) URLParser.AddParma("x-oss-process", Format("image/resize,w_{0}", MaxWidth()));
}

std::filesystem::path DownloadFile::Md5PathOf(const std::filesystem::path& file) {
  return file.string() + ".md5";
}

bool DownloadFile::IsExisitLocal() const {
  std::string beginning(kBeginning, '\0');
  std::ifstream file(SavePath, std::ios::binary);
  beginning.resize(file.read(beginning.data(), kBeginning).gcount());
  // Nobody waits for the disk, so a power cut may leave nothing, zeros, or half a film.
  const bool isFilm = beginning.find("ftyp") == 4;
  return !IsBlank(beginning) && !IsWebPage(beginning) &&
         !(isFilm && IsCutFilm(file, FileSize(SavePath)));
}

void DownloadFile::CheckMD5(const std::string& md5) {
  if (!FileExists(SavePath)) return;
  std::optional<std::string> digest = ReadFile(Md5PathOf(SavePath));
  if (!digest) {
    const std::optional<std::string> bytes = ReadFile(SavePath);
    if (!bytes) return PrintError("Can't read {0}", SavePath);
    digest = Md5Tool::GetMd5Hash(*bytes);
  }
  if (EqualsIgnoringCase(*digest, md5)) return;
  if (DownloadManager::S().digestsTaken.contains(*digest)) return;
  if (Bundle::Open(SavePath)) return void(olderDigest = digest);
  DeleteFile(Md5PathOf(SavePath));
  DeleteFile(SavePath);
}

bool DownloadFile::Accepts(const HttpTransfer& transfer) {
  const bool isPage = IsWebPage(transfer.Body());
  const bool isEmptyAsItMay = URLParser.MayBeEmpty && transfer.Body().empty();
  if (isPage || (IsBlank(transfer.Body()) && !isEmptyAsItMay)) {
    PrintError("{0} came in place of {1}", isPage ? "A web page" : "Nothing", transfer.Url());
    return false;
  }
  // The query's digest is the original's, and the server resizes pictures: it is only a hint.
  const std::optional<std::string> hint = URLParser.TryGetKey("md5");
  if (hint && !EqualsIgnoringCase(*hint, transfer.Md5())) {
    PrintError("Md5 check failure:{0}", transfer.Url());
  }
  const std::string& expected = URLParser.MD5();
  if (expected.empty()) return true;
  if (EqualsIgnoringCase(expected, transfer.Md5()))
    return !olderDigest || Bundle::Open(transfer.Waiting());
  PrintError("Downloaded:{0} But Path Md5:{1}", transfer.Md5(), expected);
  return IsMeant(transfer);
}

// A server that sends the same bundle again and again has no other: the mapping's digest is wrong.
// The next course asks again, for it may have been the server that was late.
bool DownloadFile::IsMeant(const HttpTransfer& bundle) {
  const bool again = std::exchange(unexpected_, bundle.Md5()) == bundle.Md5();
  arrivals_ = again ? arrivals_ + 1 : 1;
  if (arrivals_ < kArrivalsOfWhatIsMeant || !Bundle::Open(bundle.Waiting())) return false;
  DownloadManager::S().digestsTaken.insert(bundle.Md5());
  return true;
}

bool DownloadFile::SaveFile(const HttpTransfer& transfer) {
  // In this order no side file ever vouches for other bytes; without one, the bytes are read.
  const bool hasSideFile = !URLParser.MD5().empty();
  if (hasSideFile) DeleteFile(Md5PathOf(SavePath));
  if (!transfer.Keep()) return false;
  if (hasSideFile) WriteFile(Md5PathOf(SavePath), transfer.Md5());
  Load = true;
  Print("SAVE:{0} SIZE:{1} {2} ", URLParser.FileName(), FileSize(SavePath), transfer.Md5());
  return true;
}

void DownloadFile::Completed() { std::exchange(OnLoaded, {})(); }

}  // namespace nimbra
