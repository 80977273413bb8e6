#pragma once

#include <condition_variable>
#include <deque>
#include <list>
#include <mutex>
#include <thread>

#include "engine/draw/Pixels.h"

namespace engine {

// Decodes the pictures that one frame brings in side by side, each on a thread of its own. Their
// strips are taken on the caller's thread, and only a few of them wait for that at any time.
class DecodingCrew {
 public:
  ~DecodingCrew();

  // `take`, and last `ended` with what `decode` has returned, are called from `TakeUntil`.
  void Start(DecodeStrips decode, TakeStrip take, std::function<void(bool sound)> ended);
  // Takes strips, whoever's they are, until it is enough or all pictures have ended.
  void TakeUntil(const std::function<bool()>& isEnough);

 private:
  struct Job {
    TakeStrip take;
    std::function<void(bool sound)> ended;
    bool sound = false;
    std::thread thread;
  };
  struct Strip {
    std::list<Job>::iterator job;
    std::vector<Rgba> pixels;  // none: that was all
    int firstRow = 0;
  };
  void Put(Strip strip);
  Strip Next();

  std::list<Job> jobs_;
  std::mutex mutex_;
  std::condition_variable hasRoom_, hasStrips_;
  std::deque<Strip> waiting_;
};

}  // namespace engine
