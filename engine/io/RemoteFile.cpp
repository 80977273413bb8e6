#include "engine/io/RemoteFile.h"

#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"

namespace engine {
namespace {

constexpr int64_t kPieceSize = 256 << 10;
constexpr int64_t kAhead = 2 * kPieceSize;
constexpr int64_t kKept = 16 * kPieceSize;
constexpr int64_t kLeastProgress = 4 << 10;  // less is a trickle, which would never end

// In real seconds.
constexpr double kRest = 1;
constexpr int kLongestQuiet = 6;  // then a new connection is tried
constexpr double kLongestMissed = 20;

// For the first piece. Who changes from one network to another is back before the last try.
constexpr double kFirstRests[] = {1, 5};
constexpr int kFirstTries = 1 + std::size(kFirstRests);

struct RemoteFiles {
  int count = 0;
  int64_t lastFetch = -9;  // the frame
};

// A server may send far more than it was asked for.
std::string FirstPieceOf(const std::filesystem::path& file) {
  std::string bytes(kPieceSize, '\0');
  bytes.resize(std::ifstream(file, std::ios::binary).read(bytes.data(), kPieceSize).gcount());
  return bytes;
}

}  // namespace

RemoteFile::RemoteFile(std::string url)
    : url_(std::move(url)),
      scratch_(ScratchFolder() / Format("remote-{0}", ++Service<RemoteFiles>().count)) {
  AskForFirst();
}

RemoteFile::~RemoteFile() { Close("it was closed"); }

int64_t RemoteFile::Size() {
  std::unique_lock lock(mutex_);
  waiting_ = true;
  changed_.wait(lock, [this] { return size_ >= 0 || !error_.empty(); });
  waiting_ = false;
  return size_;
}

int64_t RemoteFile::Read(int64_t offset, std::span<uint8_t> into) {
  std::unique_lock lock(mutex_);
  position_ = offset;
  waiting_ = true;
  changed_.wait(lock, [&] { return Has(offset) || !error_.empty(); });
  waiting_ = false;
  if (!Has(offset)) return -1;
  if (offset >= size_) return 0;

  if (whole_.is_open()) {
    whole_.clear();
    return whole_.seekg(offset).read(reinterpret_cast<char*>(into.data()), into.size()).gcount();
  }
  pieces_.splice(pieces_.begin(), pieces_, PieceAt(offset));
  const Piece& piece = pieces_.front();
  return piece.bytes.copy(reinterpret_cast<char*>(into.data()), into.size(), offset - piece.first);
}

std::list<RemoteFile::Piece>::const_iterator RemoteFile::PieceAt(int64_t offset) const {
  return std::ranges::find_if(
      pieces_, [&](const Piece& piece) { return piece.first <= offset && offset < piece.End(); });
}

void RemoteFile::Request::NoteAnswer() {
  if (answeredAt == 0 && transfer.BytesReceived() > 0) answeredAt = Now().realTime;
}

// When three quarters have come, or the rest takes no longer than an answer does.
bool RemoteFile::Request::IsNearlyThere() const {
  const int64_t received = transfer.BytesReceived();
  if (received >= count / 4 * 3) return true;
  const double seconds = Now().realTime - answeredAt;
  if (answeredAt == 0 || seconds == 0) return false;
  return seconds / received * (count - received) <= answeredAt - sentAt;
}

int64_t RemoteFile::FirstMissing(int64_t from) const {
  for (auto piece = PieceAt(from); piece != pieces_.end(); piece = PieceAt(from)) {
    from = piece->End();
  }
  return from;
}

bool RemoteFile::Has(int64_t offset) const {
  return size_ >= 0 && (offset >= size_ || whole_.is_open() || PieceAt(offset) != pieces_.end());
}

void RemoteFile::Fetch(bool missed) {
  while (request_ && request_->transfer.Ended()) {
    Take(*std::exchange(request_, std::exchange(next_, std::nullopt)));
  }
  if (!Error().empty()) return;
  if (size_ >= 0) {
    AskForNext();
  } else if (!request_ && Now().realTime >= nextTry_) {
    AskForFirst();
  }
  if (request_ || Now().realTime < nextTry_) Service<RemoteFiles>().lastFetch = Now().frame;
  Watch(missed);
}

// This reply may be the whole file, so it goes to the disk.
void RemoteFile::AskForFirst() {
  ++firstTries_;
  mostSeen_ = 0;
  missed_ = std::min(missed_, kLongestMissed - kLongestQuiet);  // a new connection has its chance
  request_ = {0, kPieceSize,
              HttpSend({.url = url_, .saveAs = scratch_, .range = {{0, kPieceSize}}}),
              Now().realTime};
}

// The first gap at or after the reader's position.
void RemoteFile::AskForNext() {
  const std::lock_guard lock(mutex_);
  int64_t first = FirstMissing(position_);
  if (expectsSeek_ && (request_ || !waiting_ || first != position_)) return;
  expectsSeek_ = false;
  if (request_) {
    if (next_ || takesTurns_ || !request_->Brings(first) || !request_->IsNearlyThere()) return;
    first = FirstMissing(request_->End());
  }
  if (Has(first) || first - position_ > kAhead || Now().realTime < nextTry_) return;
  const int64_t count = std::min(kPieceSize, size_ - first);
  const Request request{
      first, count,
      HttpSend({.url = url_, .stallTimeout = kLongestQuiet, .range = {{first, count}}}),
      Now().realTime, request_.has_value()};
  (request_ ? next_ : request_) = request;
}

void RemoteFile::LetGo(std::optional<Request>& request) {
  if (request) std::exchange(request, std::nullopt)->transfer.Abort();
}

void RemoteFile::ExpectSeek() {
  LetGo(next_);
  const std::lock_guard lock(mutex_);
  const bool holdsReader = waiting_ && request_ && request_->Brings(position_);
  if (size_ >= 0 && !holdsReader) LetGo(request_);
  expectsSeek_ = true;
}

void RemoteFile::Watch(bool missed) {
  if (!missed) missed_ = 0;
  if (missed && KeepsReaderWaiting()) missed_ += Now().realDelta;  // else the reader is slow
  if (request_) request_->NoteAnswer();
  if (next_) next_->NoteAnswer();
  if (request_ && std::exchange(asked_, request_->first) != request_->first) mostSeen_ = 0;
  if (request_ && request_->transfer.BytesReceived() >= mostSeen_ + kLeastProgress) {
    mostSeen_ = request_->transfer.BytesReceived();
    missed_ = 0;
  }
  if (missed_ <= kLongestMissed) return;
  if (!MayBeginAnew()) return Close("its server has fallen silent");
  // Only now: many a server is just slow to begin, and would have to do so again.
  if (request_) request_->transfer.Abort();
}

bool RemoteFile::MayBeginAnew() const { return size_ < 0 && firstTries_ < kFirstTries; }

void RemoteFile::Take(const Request& request) {
  const HttpTransfer& transfer = request.transfer;
  const bool isFirst = size_ < 0;
  const bool wasRefused = request.isEarly && transfer.BytesReceived() == 0;
  if (!transfer.Succeeded() && (wasRefused || request_)) {
    takesTurns_ = true;  // perhaps two at a time are too many for the server
    LetGo(request_);
    return;
  }
  if (transfer.Outcome() == HttpOutcome::Unreachable && (!isFirst || MayBeginAnew())) {
    if (transfer.Status() < 300) takesTurns_ = false;  // it was the network
    nextTry_ = Now().realTime + (isFirst ? kFirstRests[firstTries_ - 1] : kRest);
    return;
  }
  if (!transfer.Succeeded() || (isFirst && !transfer.Keep())) return Close(transfer.Error());

  constexpr int kPartialContent = 206;
  std::unique_lock lock(mutex_);
  if (isFirst && transfer.Status() != kPartialContent) {
    size_ = FileSize(scratch_);
    whole_.open(scratch_, std::ios::binary);
  } else {
    const std::optional<HttpPart> part = transfer.Part();
    std::string bytes = isFirst ? FirstPieceOf(scratch_) : transfer.Body().substr(0, kPieceSize);
    if (!part || part->first != request.first || bytes.empty() ||
        (!isFirst && part->whole != size_)) {
      lock.unlock();
      return Close("its server has sent other bytes than were asked for");
    }
    size_ = part->whole;
    if (std::ssize(bytes) >= kLeastProgress) missed_ = 0;
    pieces_.push_front({request.first, std::move(bytes)});
    int64_t kept = 0;
    pieces_.remove_if([&](const Piece& it) { return (kept += it.bytes.size()) > kKept; });
  }
  DeleteFile(scratch_);  // an open file lives on without its name
  mostSeen_ = 0;
  changed_.notify_all();
}

void RemoteFile::Close(const std::string& why) {
  LetGo(request_);
  LetGo(next_);
  DeleteFile(scratch_);
  const std::lock_guard lock(mutex_);
  if (error_.empty()) error_ = why;
  changed_.notify_all();
}

bool RemoteFile::KeepsReaderWaiting() const {
  const std::lock_guard lock(mutex_);
  return waiting_ && !Has(position_) && error_.empty();
}

bool RemoteFile::AnyFetches() { return Now().frame <= Service<RemoteFiles>().lastFetch + 1; }

std::string RemoteFile::Error() const {
  const std::lock_guard lock(mutex_);
  return error_;
}

}  // namespace engine
