#pragma once

#include <condition_variable>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <list>
#include <mutex>
#include <optional>
#include <span>
#include <string>

#include "engine/io/Http.h"

namespace engine {

// A file on a web server, fetched in pieces as one thread reads in it; only the latest are kept.
// The frame's thread makes it, does the fetching and destroys it. A server that knows no ranges
// sends it whole, into the scratch folder.
class RemoteFile {
 public:
  explicit RemoteFile(std::string url);
  ~RemoteFile();

  // --- The reading thread: these wait, and give -1 once nothing more will come ---

  int64_t Size();
  int64_t Read(int64_t offset, std::span<uint8_t> into);  // how many; 0 at the end

  // --- The frame's thread ---

  // Once a frame. The first piece gets three tries. After it, a lost network is tried again and
  // again; it is given up only when nothing has come for long while the bytes are `missed`.
  void Fetch(bool missed);
  void Close(const std::string& why);
  bool KeepsReaderWaiting() const;
  std::string Error() const;  // why it was closed

 private:
  struct Piece {
    int64_t first;
    std::string bytes;
    int64_t End() const { return first + std::ssize(bytes); }
  };

  void AskForFirst();
  void AskForNext();
  void Watch(bool missed);
  bool MayBeginAnew() const;
  void Take(const HttpTransfer& transfer);
  std::list<Piece>::const_iterator PieceAt(int64_t offset) const;
  bool Has(int64_t offset) const;

  const std::string url_;
  const std::filesystem::path scratch_;
  std::optional<HttpTransfer> transfer_;
  int firstTries_ = 0;
  int64_t asked_ = 0;     // where the piece on its way begins
  int64_t mostSeen_ = 0;  // of its bytes, in any try
  double missed_ = 0;     // seconds since a try got further than that, while the bytes were missed
  double nextTry_ = 0;

  mutable std::mutex mutex_;
  std::condition_variable changed_;
  int64_t size_ = -1;
  int64_t position_ = 0;     // of the reader
  std::list<Piece> pieces_;  // the one last read is in front
  std::ifstream whole_;
  bool waiting_ = false;
  std::string error_;
};

}  // namespace engine
