#include "engine/media/video/VideoStream.h"

#include <chrono>

#include "engine/core/Stage.h"

namespace engine {
namespace {

// In seconds of the video.
constexpr double kLead = 2;      // sound and pictures lie up to a second apart in a file
constexpr double kCushion = 2;   // more, after it has run dry: one pause is better than a stutter
constexpr double kAhead = 12;    // beyond both
constexpr double kBehind = 1;    // is kept
constexpr double kNear = 5;      // so far beyond what is there, reading on beats a seek
constexpr int kLeadFrames = 20;  // a decoder takes so many before it gives one, at worst

constexpr size_t kMostBytesHeld = 96 << 20;

std::optional<double> TimeOf(const AVPacket& packet, const TrackInfo& track) {
  const int64_t stamp = packet.pts != AV_NOPTS_VALUE ? packet.pts : packet.dts;
  return stamp == AV_NOPTS_VALUE ? std::nullopt : std::optional(track.TimeOf(stamp));
}

}  // namespace

VideoStream::VideoStream(std::string url) : file_(std::move(url)) {
  reader_ = std::thread([this] { Run(); });
}

VideoStream::~VideoStream() {
  {
    const std::lock_guard lock(mutex_);
    closing_ = true;
  }
  changed_.notify_all();
  file_.Close("it was stopped");
  reader_.join();
}

// --- The frame's thread ---

void VideoStream::Update(bool awaited) {
  LetReaderCatchUp();
  file_.Fetch(awaited && starved_);
  LetReaderCatchUp();
}

// A stage with a fixed clock takes the same course however fast the threads are.
void VideoStream::LetReaderCatchUp() {
  if (!Stage::Current().Options().fixedCalendar) return;
  std::unique_lock lock(mutex_);
  while ((reading_ || HasWork()) && !file_.KeepsReaderWaiting()) {
    changed_.wait_for(lock, std::chrono::microseconds(200));
  }
}

bool VideoStream::IsOpen() const {
  const std::lock_guard lock(mutex_);
  return open_;
}

std::string VideoStream::Error() const {
  const std::lock_guard lock(mutex_);
  return error_;
}

std::unique_ptr<Track> VideoStream::Pictures() const {
  return std::make_unique<Track>(*pictures_.info, pictures_.window);
}

std::unique_ptr<Track> VideoStream::Sound() const {
  return sound_.info ? std::make_unique<Track>(*sound_.info, sound_.window) : nullptr;
}

bool VideoStream::HasArrived(double time) {
  const std::lock_guard lock(mutex_);
  if (time < begin_ || (time > reach_ + kNear && !ended_)) {
    seekTo_ = begin_ = reach_ = time;
    ended_ = false;
    fresh_.clear();
    bytesHeld_ = 0;
    starved_ = replacesWindows_ = true;
    file_.ExpectSeek();
  }
  const double needed = time + std::max(kLead, kLeadFrames / pictures_.info->rate);
  wanted_ = needed + kCushion + kAhead;
  if (HasWork()) changed_.notify_all();

  starved_ = !ended_ && reach_ < needed + (starved_ ? kCushion : 0);
  if (!starved_) Absorb(time);
  return !starved_;
}

// Not before enough is there: until then the picture from before a seek may still be drawn.
void VideoStream::Absorb(double time) {
  PacketWindow& pictures = *pictures_.window;
  PacketWindow& sound = *sound_.window;
  if (std::exchange(replacesWindows_, false)) {
    pictures.Clear();
    sound.Clear();
  }
  for (Fresh& fresh : fresh_) fresh.lane->window->Add(std::move(fresh.packet), fresh.time);
  fresh_.clear();
  pictures.reachesEnd = sound.reachesEnd = ended_;

  pictures.DropBefore(time - kBehind);
  begin_ = std::min(time, pictures.Begin());
  sound.DropBefore(begin_ - kBehind);
  bytesHeld_ = pictures.Bytes() + sound.Bytes();
}

bool VideoStream::HasWork() const {
  return open_ && error_.empty() && (seekTo_ || (!ended_ && reach_ < wanted_));
}

// --- The reading thread ---

void VideoStream::Run() {
  std::string why;
  try {
    ReadAll();
    why = file_.Error();
  } catch (const std::exception& error) {
    why = error.what();  // on this thread it would end the app
  }
  const std::lock_guard lock(mutex_);
  error_ = why.empty() ? "it is broken" : why;
  reading_ = false;
}

void VideoStream::ReadAll() {
  const std::unique_ptr<Container> container = Container::Open(std::make_unique<Bytes>(
      [this](int64_t from, std::span<uint8_t> into) { return file_.Read(from, into); },
      [this] { return file_.Size(); }));
  if (!container) return;
  pictures_.info = container->Choose(AVMEDIA_TYPE_VIDEO);
  sound_.info = container->Choose(AVMEDIA_TYPE_AUDIO);
  if (pictures_.info) ReadAhead(*container);
}

// Returns when it is closed or can't go on.
void VideoStream::ReadAhead(Container& container) {
  std::unique_lock lock(mutex_);
  open_ = true;
  while (bytesHeld_ < kMostBytesHeld) {
    reading_ = false;
    changed_.wait(lock, [this] { return closing_ || HasWork(); });
    if (closing_) return;
    reading_ = true;
    const std::optional<double> seek = std::exchange(seekTo_, std::nullopt);

    lock.unlock();
    Packet packet = seek ? FirstKeyBefore(container, *seek) : container.Read();
    const bool cutShort = !packet || (packet->flags & AV_PKT_FLAG_CORRUPT);
    lock.lock();

    if (cutShort && !file_.Error().empty()) return;
    if (seekTo_) continue;  // it belongs to a place that was left meanwhile
    ended_ = !packet;
    if (packet) Keep(std::move(packet));
  }
}

// Not every form of file lands where it is asked to: then it is asked for an earlier point.
Packet VideoStream::FirstKeyBefore(Container& container, double time) {
  const TrackInfo& track = *pictures_.info;
  for (double margin = 0;; margin = 2 * margin + 0.5) {
    container.Seek(track, time - margin);
    Packet packet;
    do {
      packet = container.Read();
    } while (packet && (packet->stream_index != track.index || !(packet->flags & AV_PKT_FLAG_KEY)));
    if (margin > time || (packet && TimeOf(*packet, track) <= time)) return packet;
  }
}

void VideoStream::Keep(Packet packet) {
  for (Lane* lane : {&pictures_, &sound_}) {
    if (!lane->info || lane->info->index != packet->stream_index) continue;
    const double time = TimeOf(*packet, *lane->info).value_or(reach_);
    reach_ = std::max(reach_, time);
    bytesHeld_ += packet->size;
    return fresh_.push_back({lane, std::move(packet), time});
  }
}

}  // namespace engine
