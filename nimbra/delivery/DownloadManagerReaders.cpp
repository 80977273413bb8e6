// How cached files and the child's photos are read back.
#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/draw/PictureFile.h"
#include "engine/draw/Texture.h"
#include "engine/draw/TextureCompression.h"
#include "engine/io/Bundle.h"
#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "engine/media/AudioClip.h"
#include "engine/media/VideoPlayer.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/DownloadFile.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/delivery/FileUtil.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"

namespace nimbra {
namespace {

namespace fs = std::filesystem;

// Turns cached files and saved photos into textures, text, JSON, sound and bundles. An address
// first becomes a path in the cache or the save folder, and the reader then decodes what lies
// there. Cached files that the picture, JSON, sound and bundle readers can't decode go to
// `DropDamaged`, so that they don't pass for cached next time; photos are not deleted. Pictures
// decoded from the cache are shared through `pictures_` for as long as somebody holds them.
std::shared_ptr<Texture> EmptyTexture() { return std::make_shared<Texture>(); }

// `what` names the reader in the log.
std::optional<std::string> ReadCached(const std::string& url, std::string_view what) {
  std::optional<std::string> bytes = ReadFile(DownloadManager::GetFilePath(url));
  if (!bytes) PrintError("Download Error - {0} failed: not in the cache: {1}", what, url);
  return bytes;
}

// The greatest size of that shape within `room`.
glm::ivec2 FitInto(glm::ivec2 size, glm::ivec2 room) {
  // Comparing the shapes tells which side is filled: 300 × 200 in 100 × 100 gives 100 × 67, while
  // in 304 × 200 it stays 300 × 200. Neither height may be 0.
  const float aspect = static_cast<float>(size.x) / size.y;
  if (static_cast<float>(room.x) / room.y > aspect) return {RoundToInt(aspect * room.y), room.y};
  return {room.x, RoundToInt(room.x / aspect)};
}

void WarnOnceWithoutCompression() {
  struct Warning {
    bool given = false;
  };
  if (Service<TextureCompression>().supported != false) return;
  if (std::exchange(Service<Warning>().given, true)) return;
  PrintWarnning("GetCompressTexture - Texture compression not supported on this platform.");
}

fs::path BelowSaveFolder(const std::string& path) {
  return Below(ApplicationManager::S().UserFolder(), path).value_or("");
}

}  // namespace

fs::path DownloadManager::GetFilePath(const UrlParser& url) {
  return Below(ApplicationManager::SaveFilePath(), url.FileName()).value_or("");
}

HttpRequest DownloadManager::GetFile(const UrlParser& url) {
  return FileUtil::RequestFor(GetFilePath(url));
}

void DownloadManager::DropDamaged(const fs::path& file) {
  // The path is built again from the file name alone. It matches only for a file that lies
  // directly in the cache, so a film from elsewhere is left alone.
  const bool isCached = Below(ApplicationManager::SaveFilePath(), file.filename().string()) == file;
  if (!isCached || !FileExists(file)) return;
  PrintWarnning("{0} is damaged: the next course fetches it again", file.filename());
  S().courseFiles_.erase(file);
  DeleteFile(DownloadFile::Md5PathOf(file));
  DeleteFile(file);
}

void DownloadManager::DropWhatFails(VideoPlayer& player) {
  // The path is read when the error comes, so it is that of the film the player has then, not of
  // the one set now.
  player.errorReceived.Add(&player, [&player](const std::string&) { DropDamaged(player.url); });
}

std::shared_ptr<Texture> DownloadManager::GetDownloadedImage(const std::string& url) {
  if (url.empty()) {
    PrintWarnning("Empty URL");
    return EmptyTexture();
  }
  const fs::path file = GetFilePath(url);
  std::error_code missing;
  const fs::file_time_type written = fs::last_write_time(file, missing);
  auto& [inUse, since] = pictures_[file];
  // A living texture is shared only while the file keeps its write time. A file fetched anew is
  // decoded anew, and screens with the old texture keep it.
  if (auto picture = inUse.lock(); picture && !missing && since == written) return picture;

  std::optional<std::string> bytes = ReadCached(url, "Download Image");
  if (!bytes) return EmptyTexture();
  if (!ReadPictureHeader(*bytes)) DropDamaged(file);
  std::shared_ptr<Texture> picture = GetCompressTexture(std::move(*bytes), GetFileName(url));
  inUse = picture;
  since = written;
  return picture;
}

std::shared_ptr<Texture> DownloadManager::GetCompressTexture(std::string bytes,
                                                             const std::string& fileName) {
  if (!ReadPictureHeader(bytes)) {
    PrintWarnning(bytes.empty() ? "GetCompressTexture - No image data available."
                                : "GetCompressTexture - Failed to load image data.");
    return EmptyTexture();
  }
  const std::shared_ptr<Texture> texture = Texture::Decode(std::move(bytes), fileName);
  // Adding 3 before the whole division rounds up: 10 × 7 gets 12 × 8 as its room and becomes 11 ×
  // 8, which keeps the shape and makes one side a multiple of 4.
  texture->Resize(FitInto(texture->Size(), (texture->Size() + 3) / 4 * 4));
  texture->compress = true;
  WarnOnceWithoutCompression();
  return texture;
}

std::shared_ptr<Texture> DownloadManager::ResizeTexture(
    std::shared_ptr<const Texture> originalTexture, int targetWidth, int targetHeight) {
  const glm::ivec2 room = glm::max(glm::ivec2(targetWidth, targetHeight), 1);
  // A very flat picture could round to nothing: 1000 × 1 in 100 × 100 gives a height of 0, which
  // becomes 1. Pictures smaller than the room are enlarged.
  const glm::ivec2 size = glm::max(FitInto(originalTexture->Size(), room), 1);
  const std::shared_ptr<Texture> copy = EmptyTexture();
  copy->SetSource(size, [originalTexture, size] { return Resized(originalTexture->Read(), size); });
  return copy;
}

std::string DownloadManager::GetDownloadedText(const std::string& url) {
  // The view points into a temporary, so it is copied into a string within the same statement.
  return std::string(WithoutByteOrderMark(ReadCached(url, "GetDownloadedText").value_or("")));
}

std::string DownloadManager::GetDownloadedBytes(const std::string& url) {
  return ReadCached(url, "GetDownloadedBytes").value_or("");
}

Json DownloadManager::GetDownloadedJson(const std::string& url) {
  const fs::path file = GetFilePath(url);
  Print("{0}", file);
  std::string error = "not in the cache";
  const std::optional<std::string> text = ReadFile(file);
  std::optional<Json> tree = text ? ParseJson(*text, &error) : std::nullopt;
  // A file that holds just `null` is valid JSON: it gives null and a line in the log, but stays in
  // the cache.
  if (tree && !tree->is_null()) return std::move(*tree);
  if (!tree) Print("Download Error - GetDownloadedJson failed: {0}", error);
  if (!tree) DropDamaged(file);
  Print("Download Error - GetDownloadedJson null - {0}", url);
  return nullptr;
}

std::shared_ptr<AudioClip> DownloadManager::GetDownloadedAudio(const std::string& url) {
  if (CharacterCount(Replace(url, " ", "")) <= 2) return nullptr;
  fs::path file = GetFilePath(url);
  const bool isHosts = url.starts_with('/');
  if (isHosts) {
    file = Below(ApplicationManager::SaveFilePath(), url).value_or("");
    Print("数据——Audio path: file://{0}", file);
  }
  std::shared_ptr<AudioClip> clip = FileExists(file) ? AudioClip::FromFile(file) : nullptr;
  // A missing file comes here too, and `DropDamaged` then does nothing.
  if (!clip && !isHosts) DropDamaged(file);
  return clip;
}

Routine DownloadManager::LoadDownloadedAudio(std::string url,
                                             Callback<std::shared_ptr<AudioClip>> actionResult) {
  const std::shared_ptr<AudioClip> clip = GetDownloadedAudio(url);
  // With a clip the callback comes a frame later, without one at once; callers must cope with
  // both.
  if (clip) co_await NextFrame();
  actionResult(clip);
}

Routine DownloadManager::LoadRecord(std::string,
                                    Callback<std::shared_ptr<AudioClip>> actionResult) {
  PrintProgress(Severity::Error, "屏蔽播放录音");
  // Calls back all the same, so that nobody waits for a recording that never comes.
  co_return actionResult(nullptr);
}

std::shared_ptr<Bundle> DownloadManager::GetAssetBundleByUrl(const UrlParser& url) {
  const fs::path file = GetFilePath(url);
  std::shared_ptr<Bundle> bundle = Bundle::Open(file);
  // Left there, the bundle could pass for cached next time, since its digest file may still match.
  if (!bundle) DropDamaged(file);
  return bundle;
}

std::shared_ptr<Texture> DownloadManager::GetCaptureImage(const std::string& url) {
  std::optional<std::string> bytes = ReadFile(BelowSaveFolder(url));
  if (!bytes) {
    PrintError("Download Error - Download Image failed: file://{0}/{1} no such file",
               ApplicationManager::S().UserFolder(), url);
  }
  const std::shared_ptr<Texture> photo = bytes ? Texture::Decode(std::move(*bytes), url) : nullptr;
  if (photo) photo->compress = true;
  return photo ? photo : EmptyTexture();
}

int DownloadManager::GetFirstCaptureIndex(const std::string& path) {
  constexpr std::string_view kExtension = ".jpg";
  int first = kNoCapture;
  for (const std::string& name : ListFiles(BelowSaveFolder(path + "/."))) {
    if (!name.ends_with(kExtension)) continue;
    const std::string number = Replace(Split(name, '_').back(), kExtension, "");
    // x_3.jpg and x_12.jpg give 3; a name without a number, such as x_a.jpg, counts as
    // `kNoCapture` and changes nothing.
    first = std::min(first, ParseInt(number).value_or(kNoCapture));
  }
  return first;
}

}  // namespace nimbra
