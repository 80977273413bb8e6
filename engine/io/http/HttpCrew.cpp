#include "engine/io/http/HttpCrew.h"

#include <signal.h>

#include <algorithm>
#include <chrono>
#include <system_error>

namespace engine {
namespace {

constexpr size_t kMostThreads = 16;
constexpr double kLongestSilence = 4;  // seconds, of a connection that lives

// Writing to a connection that the other side has cut must not end the process.
void IgnoreBrokenPipes() {
  sigset_t signals;
  sigemptyset(&signals);
  sigaddset(&signals, SIGPIPE);
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);
}

// An exception on this thread would end the app.
HttpReply Perform(HttpConnection& connection, HttpJob& job) try {
  return connection.Perform(job);
} catch (const std::exception& error) {
  return {.outcome = HttpOutcome::Unreachable, .error = error.what()};
}

}  // namespace

HttpCrew::~HttpCrew() {
  {
    const std::lock_guard lock(mutex_);
    leaving_ = true;
    for (Hands& hands : hands_) {
      if (hands.job) hands.job->aborted = true;
      hands.connection.Wake();
    }
  }
  workCame_.notify_all();
  for (Hands& hands : hands_) hands.thread.join();
}

void HttpCrew::Hand(Job job) {
  const std::lock_guard lock(mutex_);
  Lane& lane = lanes_[job->request.lane];
  lane.waiting.push_back(std::move(job));
  Staff();
}

void HttpCrew::Abort(const Job& job) {
  const std::lock_guard lock(mutex_);
  job->aborted = true;
  // One that dies unnoticed, as in a change of network, is seldom alone: those at rest may be dead,
  // too. Those at work show it themselves; on a slow line they live while one starves.
  if (job->silence >= kLongestSilence) {
    for (Hands& hands : hands_)
      if (!hands.job || hands.job == job) hands.connectionsDiedAt = HttpJob::WallClock::now();
  }
  std::erase(lanes_[job->request.lane].waiting, job);
  for (Hands& hands : hands_)
    if (hands.job == job) hands.connection.Wake();
}

std::vector<HttpCrew::Ended> HttpCrew::TakeEnded() {
  const std::lock_guard lock(mutex_);
  return std::exchange(ended_, {});
}

void HttpCrew::Tick(double now) {
  const std::lock_guard lock(mutex_);
  for (auto& [rule, lane] : lanes_) {
    if (!lane.resting) continue;
    if (lane.restEnd < 0) lane.restEnd = now + rule->restSeconds;
    lane.resting = now < lane.restEnd;
  }
  Staff();
}

bool HttpCrew::WaitUntilIdle(double seconds) {
  std::unique_lock lock(mutex_);
  return workEnded_.wait_for(lock, std::chrono::duration<double>(seconds),
                             [this] { return Demand() == 0; });
}

// How many of its waiting jobs may start now.
size_t HttpCrew::Room(const HttpLane* rule, const Lane& lane) {
  if (!rule) return lane.waiting.size();
  return lane.resting ? 0 : std::min<size_t>(lane.waiting.size(), rule->width - lane.running);
}

size_t HttpCrew::Demand() const {
  size_t demand = 0;
  for (const auto& [rule, lane] : lanes_) demand += lane.running + Room(rule.get(), lane);
  return demand;
}

// Calls as many threads to work as there are jobs that may start.
void HttpCrew::Staff() {
  const size_t demand = std::min(Demand(), kMostThreads);
  while (hands_.size() < demand) {
    Hands& hands = hands_.emplace_back();
    try {
      hands.thread = std::thread([this, &hands] { Work(hands); });
    } catch (const std::system_error&) {  // the device has no room for one now
      hands_.pop_back();
      break;
    }
  }
  const size_t busy = std::ranges::count_if(hands_, [](const Hands& h) { return !!h.job; });
  if (busy < demand) workCame_.notify_all();
}

HttpCrew::Job HttpCrew::TakeNext() {
  for (auto& [rule, lane] : lanes_) {
    if (Room(rule.get(), lane) == 0) continue;
    Job job = std::move(lane.waiting.front());
    lane.waiting.pop_front();
    ++lane.running;
    job->started = true;
    return job;
  }
  return nullptr;
}

void HttpCrew::Work(Hands& hands) {
  IgnoreBrokenPipes();
  std::unique_lock lock(mutex_);
  while (true) {
    workCame_.wait(lock, [&] { return leaving_ || (hands.job = TakeNext()); });
    if (leaving_) return;
    hands.job->connectionsDiedAt = hands.connectionsDiedAt;
    lock.unlock();
    HttpReply reply = Perform(hands.connection, *hands.job);
    lock.lock();
    Finish(hands, std::move(reply));
  }
}

void HttpCrew::Finish(Hands& hands, HttpReply reply) {
  const auto& rule = hands.job->request.lane;
  Lane& lane = lanes_[rule];
  --lane.running;
  if (reply.outcome == HttpOutcome::Success) {
    if (std::exchange(lane.resting, false)) workCame_.notify_all();
  } else if (reply.outcome == HttpOutcome::Unreachable && rule && !hands.job->aborted) {
    lane.resting = true;
    lane.restEnd = -1;
  }
  ended_.push_back({std::move(hands.job), std::move(reply)});
  if (Demand() == 0) workEnded_.notify_all();
}

}  // namespace engine
