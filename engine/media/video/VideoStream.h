#pragma once

#include <condition_variable>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "engine/io/RemoteFile.h"
#include "engine/media/video/PacketWindow.h"

namespace engine {

// A video on a web server. A thread of its own takes it apart, some seconds ahead of the moment
// that is asked for, and does all the waiting; the tracks decode only what has arrived.
class VideoStream {
 public:
  explicit VideoStream(std::string url);
  ~VideoStream();

  // Once a frame. `awaited`: somebody stands still unless it is open and has arrived.
  void Update(bool awaited);
  bool IsOpen() const;
  std::string Error() const;  // why what has not arrived never will

  // Once it is open. The sound is null when there is none.
  std::unique_ptr<Track> Pictures() const;
  std::unique_ptr<Track> Sound() const;
  // Whether the tracks can play from that moment on. What is missing is sent for.
  bool HasArrived(double time);

 private:
  struct Lane {
    std::optional<TrackInfo> info;  // fixed once it is open
    std::shared_ptr<PacketWindow> window = std::make_shared<PacketWindow>();
  };
  struct Fresh {
    Lane* lane;
    Packet packet;
    double time;
  };

  void Absorb(double time);
  void LetReaderCatchUp();
  bool HasWork() const;

  // The reading thread.
  void Run();
  void ReadAll();
  void ReadAhead(Container& container);
  Packet FirstKeyBefore(Container& container, double time);
  void Keep(Packet packet);

  RemoteFile file_;
  Lane pictures_, sound_;
  double begin_ = 0;  // of what is at hand or on its way
  bool starved_ = true;
  bool replacesWindows_ = false;

  mutable std::mutex mutex_;
  std::condition_variable changed_;
  bool open_ = false;
  bool closing_ = false;
  bool reading_ = true;
  std::optional<double> seekTo_;
  double wanted_ = -1;  // how far it is to read
  double reach_ = 0;    // how far it has
  bool ended_ = false;
  size_t bytesHeld_ = 0;
  std::vector<Fresh> fresh_;
  std::string error_;

  std::thread reader_;
};

}  // namespace engine
