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
// The next piece is asked for before the last one is complete, or each would cost a delay.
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
  // The reader is about to go elsewhere: what it doesn't wait for is let go, and nothing is read
  // ahead until it is there.
  void ExpectSeek();
  void Close(const std::string& why);
  bool KeepsReaderWaiting() const;
  std::string Error() const;  // why it was closed

  // Whether one of them needs the network now: others that are in no hurry should wait.
  static bool AnyFetches();

 private:
  struct Piece {
    int64_t first;
    std::string bytes;
    int64_t End() const { return first + std::ssize(bytes); }
  };
  struct Request {  // for a piece
    int64_t first;
    int64_t count;
    HttpTransfer transfer;
    double sentAt;          // in real seconds
    bool isEarly = false;   // sent while the piece before was still coming
    double answeredAt = 0;  // when its first byte was seen

    int64_t End() const { return first + count; }
    bool Brings(int64_t offset) const { return first <= offset && offset < End(); }
    void NoteAnswer();  // once a frame
    bool IsNearlyThere() const;
  };

  void AskForFirst();
  void AskForNext();
  static void LetGo(std::optional<Request>& request);
  void Watch(bool missed);
  bool MayBeginAnew() const;
  void Take(const Request& request);
  std::list<Piece>::const_iterator PieceAt(int64_t offset) const;
  int64_t FirstMissing(int64_t from) const;
  bool Has(int64_t offset) const;

  const std::string url_;
  const std::filesystem::path scratch_;
  std::optional<Request> request_;
  std::optional<Request> next_;  // an early one; only beside the other
  bool takesTurns_ = false;      // early requests fail, as at a server with one connection
  bool expectsSeek_ = false;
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
