/*
 * Queues the packets of a stream with their times, and keeps a read position and the sum of their
 * sizes. Dropping and seeking both go by key packets, where decoding can start.
 */
#include "engine/media/video/PacketWindow.h"

namespace engine {

void PacketWindow::Add(Packet packet, double time) {
  bytes_ += packet->size;
  entries_.push_back({std::move(packet), time});
}

void PacketWindow::Clear() {
  entries_.clear();
  next_ = bytes_ = 0;
}

void PacketWindow::DropBefore(double time) {
  for (size_t count = KeyBefore(time); count > 0; --count) {
    bytes_ -= entries_.front().packet->size;
    entries_.pop_front();
    // An index from the front, so it moves along with what is removed.
    if (next_ > 0) --next_;
  }
}

const AVPacket* PacketWindow::Next() {
  return next_ < entries_.size() ? entries_[next_++].packet.get() : nullptr;
}

std::optional<double> PacketWindow::KeyTimeBefore(double time) const {
  if (entries_.empty()) return {};
  return entries_[KeyBefore(time)].time;
}

// With keys at 0, 2 and 4, time 3 gives the one at 2; without any, 0.
size_t PacketWindow::KeyBefore(double time) const {
  size_t key = 0;
  for (size_t i = 0; i < entries_.size(); ++i) {
    if (!(entries_[i].packet->flags & AV_PKT_FLAG_KEY)) continue;
    if (entries_[i].time > time) break;
    key = i;
  }
  return key;
}

}  // namespace engine
