#pragma once

#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/io/Json.h"
#include "nimbra/delivery/RetryRule.h"
#include "nimbra/framework/UrlParser.h"
#include "nimbra/framework/XSingleton.h"

namespace engine {
class AudioClip;
class Bundle;
struct HttpLane;
struct HttpRequest;
class RawImage;
class Texture;
class VideoPlayer;
}  // namespace engine

namespace nimbra {

class DownloadFile;
class FileDownLoader;

// The flat cache: fetches a course's files into it and reads them back by their addresses.
class DownloadManager : public XSingleton<DownloadManager> {
 public:
  DownloadManager();

  // --- The queue: add a scene's files, begin, then watch the count (`CourseDownload` does) ---

  // False for a blank address and for a file that is cached or queued already.
  bool TryAddDownLoadFile(const UrlParser& url) { return Queue(url, true); }
  // For a file that no scene waits for: it may come later, or never.
  bool AddSpareFile(const UrlParser& url) { return Queue(url, false); }
  // Fetches what is queued, five files at a time. While the network is away it keeps trying. A file
  // that `RetryRule` gives up leaves the queue; `failure` then hears its address, unless it is a
  // spare one. When there is no room for a file that is waited for, the course ends. A bundle whose
  // older copy is there does neither: that one serves for this course, and the next one asks again.
  RoutineHandle BeginDownload(Callback<const std::string&> failure = {});
  // Empties the queue. Transfers under way may still end in the cache.
  void StopAllDownload();

  int GetNeedDownloadFileCount() const { return static_cast<int>(queue_.size()); }
  int AwaitedFileCount() const;      // without the spare ones
  float TotalProgress() const;       // of the batch; 1 without one
  float GetCurrentProgress() const;  // the sum over the unfinished transfers
  int64_t GetDownloadedBytes() const { return totalBytes; }
  void AddDownloadSize(int64_t bytes) { totalBytes += bytes; }

  // A course does without so many of its files.
  static size_t Bearable(size_t files) { return std::max<size_t>(files / 10, 3); }
  // Whether more of them have left the cache since they came: the system may empty it. Bundles
  // don't count, for whoever needs them has them in memory.
  bool FilesAreGone() const;

  int64_t totalBytes = 0;  // since the app started
  // Of bundles that are taken for right in this course, though the mapping names others.
  std::set<std::string> digestsTaken;
  Event<> batchBegan;
  Event<> batchEnded;  // not after `StopAllDownload`
  Event<> diskIsFull;  // or can't be written to for another reason

  // --- One file of the queue, for a screen that is open already ---

  // `callBack` hears when it is in the cache.
  void Request(const UrlParser& url, Callback<const UrlParser&> callBack = {});
  // How much of it has come; nothing once it is there, or has been given up.
  std::optional<float> ProgressOf(const UrlParser& url) const;

  // --- One file, outside the queue and tried once ---

  // Calls back when the file is in the cache. The worker is destroyed when it has ended either way.
  // With `checkDownloadList`, a file that the batch is fetching is waited for, and there is none.
  FileDownLoader* TryDownloadOneFile(const UrlParser& url, Callback<const UrlParser&> callBack = {},
                                     bool checkDownloadList = false);
  void DownloadImageAsync(const std::string& url, RawImage* rawImage);

  // --- Readers: they never download; what is missing gives a line in the log and an empty form ---

  static std::string GetFileName(const std::string& url) { return UrlParser(url).FileName(); }
  // Where the file lies once it is cached; empty for an address that names no file.
  static std::filesystem::path GetFilePath(const UrlParser& url);
  static HttpRequest GetFile(const UrlParser& url);  // for that place, unsent
  // For whoever can't decode a file: one from the cache is deleted, so that the next course fetches
  // it again. The readers below do so themselves.
  static void DropDamaged(const std::filesystem::path& file);
  static void DropWhatFails(VideoPlayer& player);  // each of its films that can't be played

  // Never null: 1 × 1 without the picture. The pixels are decoded when they are first needed.
  std::shared_ptr<Texture> GetDownloadedImage(const std::string& url);
  std::string GetDownloadedText(const std::string& url);
  std::string GetDownloadedBytes(const std::string& url);
  Json GetDownloadedJson(const std::string& url);  // null without it
  // Null without it. An address that starts with "/" is a path below the cache's folder.
  std::shared_ptr<AudioClip> GetDownloadedAudio(const std::string& url);
  Routine LoadDownloadedAudio(std::string url, Callback<std::shared_ptr<AudioClip>> actionResult);
  // Playing the child's own recordings is switched off: always null.
  Routine LoadRecord(std::string path, Callback<std::shared_ptr<AudioClip>> actionResult);
  std::shared_ptr<Bundle> GetAssetBundleByUrl(const UrlParser& url);  // null without it

  // The child's photos, which the host writes below the learner's save folder.
  std::shared_ptr<Texture> GetCaptureImage(const std::string& url);
  static constexpr int kNoCapture = 10000;
  int GetFirstCaptureIndex(const std::string& path);  // the least n of "*_n.jpg"; at most that

  // A picture from a file's bytes, grown until one side is a multiple of 4, and compressed.
  static std::shared_ptr<Texture> GetCompressTexture(std::string bytes,
                                                     const std::string& fileName);
  // A copy that fits into the target and keeps its shape.
  static std::shared_ptr<Texture> ResizeTexture(std::shared_ptr<const Texture> originalTexture,
                                                int targetWidth, int targetHeight);

 private:
  using File = std::shared_ptr<DownloadFile>;
  struct Queued {
    File file;
    int place;
    bool awaited;
  };

  bool Queue(const UrlParser& url, bool awaited);

  Routine DownloadWorker();
  void Fetch(const File& file, float delay);
  void OnAttemptEnded(const File& file, DownloadAttempt attempt);
  bool TriesAgain(DownloadFile& file, DownloadAttempt attempt);
  void GiveUp(const File& file, DownloadAttempt attempt);
  Routine LookForNetwork();
  // After a longer silence the loading screen would say that the network is away.
  void NoteAnswer() { AddDownloadSize(1); }
  bool IsThere(const DownloadFile& file) const;  // its server, to judge by other answers
  FileDownLoader* AddWorker(std::function<void(DownloadAttempt)> ended);
  void WarnOfSharedName(const UrlParser& url);

  std::map<std::string, Queued> queue_;       // by cache name
  std::map<std::string, std::string> named_;  // what each cache name stood for first
  // Without bundles, what never came and what was damaged.
  std::set<std::filesystem::path> courseFiles_;
  struct Picture {
    std::weak_ptr<Texture> texture;
    std::filesystem::file_time_type written;
  };
  // By cache file: what several screens show is there once.
  std::map<std::filesystem::path, Picture> pictures_;
  int nextPlace_ = 0;
  Refs<FileDownLoader> workers_;
  std::shared_ptr<const HttpLane> lane_;
  RoutineHandle batch_;
  int totalCount_ = 0;
  std::vector<File> silent_;         // nobody has answered, and the network has not been seen since
  std::set<std::string> answering_;  // servers that have answered in this batch
  RetryRule renewals_;               // for an outage, of all files that have an older copy
  double renewalEnded_ = -1;         // real time of the last attempt at one of those
  std::string fetchedBefore_;        // the address of a file that has come at some time
  RoutineHandle look_;
  Callback<const std::string&> failured_;
};

}  // namespace nimbra
