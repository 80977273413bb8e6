#pragma once

#include <condition_variable>
#include <deque>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/io/http/HttpConnection.h"

namespace engine {

// The threads that carry out transfers, and the order in which they take them.
class HttpCrew {
 public:
  using Job = std::shared_ptr<HttpJob>;
  struct Ended {
    Job job;
    HttpReply reply;
  };

  ~HttpCrew();  // aborts what is under way

  void Hand(Job job);
  void Abort(const Job& job);
  std::vector<Ended> TakeEnded();

  // Ends the rests that are over; `now` is the stage's real time.
  void Tick(double now);
  // False if something is still running, or about to, after that long.
  bool WaitUntilIdle(double seconds);

 private:
  struct Lane {
    std::deque<Job> waiting;
    int running = 0;
    bool resting = false;
    double restEnd = -1;  // known from the next frame on
  };
  struct Hands {
    HttpConnection connection;
    std::optional<HttpJob::WallClock::time_point> connectionsDiedAt;
    Job job;
    std::thread thread;
  };

  void Work(Hands& hands);
  void Finish(Hands& hands, HttpReply reply);
  Job TakeNext();
  static size_t Room(const HttpLane* rule, const Lane& lane);
  size_t Demand() const;
  void Staff();

  std::mutex mutex_;
  std::condition_variable workCame_;
  std::condition_variable workEnded_;
  std::map<std::shared_ptr<const HttpLane>, Lane> lanes_;  // null: those that take no turns
  std::vector<Ended> ended_;
  std::list<Hands> hands_;
  bool leaving_ = false;
};

}  // namespace engine
