#pragma once

#include <deque>

#include "engine/media/video/Track.h"

namespace engine {

// The stretch of a streamed track that is at hand, and how far it has been decoded.
class PacketWindow final : public PacketSource {
 public:
  void Add(Packet packet, double time);
  void Clear();
  void DropBefore(double time);  // keeps all that is needed to decode that moment
  double Begin() const { return entries_.empty() ? 0 : entries_.front().time; }
  size_t Bytes() const { return bytes_; }

  bool reachesEnd = false;

  const AVPacket* Next() override;
  bool HasEnded() const override { return reachesEnd; }
  void Seek(double time) override { next_ = KeyBefore(time); }
  std::optional<double> KeyTimeBefore(double time) const override;

 private:
  struct Entry {
    Packet packet;
    double time;
  };

  size_t KeyBefore(double time) const;

  std::deque<Entry> entries_;
  size_t next_ = 0;
  size_t bytes_ = 0;
};

}  // namespace engine
