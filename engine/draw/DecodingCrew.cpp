/*
 * Worker threads decode and push strips into one short queue, which `TakeUntil` empties on the
 * caller's thread. A full queue blocks the workers, so long pictures get on only while somebody
 * calls `TakeUntil`.
 */
#include "engine/draw/DecodingCrew.h"

namespace engine {
namespace {

constexpr size_t kMostWaiting = 6;

}  // namespace

DecodingCrew::~DecodingCrew() {
  for (Job& job : jobs_) {
    job.take = [](std::span<Rgba>, int) {};
    job.ended = [](bool) {};
  }
  // Workers that wait in `Put` need room to finish, and each must be joined, since destroying a
  // joinable thread ends the app. The callbacks are emptied first, so nothing of the caller's is
  // called any more.
  TakeUntil([] { return false; });
}

void DecodingCrew::Start(DecodeStrips decode, TakeStrip take, std::function<void(bool)> ended) {
  std::list<Job> fresh;  // joins the others once its thread runs
  const auto job = fresh.emplace(fresh.end(), std::move(take), std::move(ended));
  job->thread = std::thread([this, job, decode = std::move(decode)] {
    try {
      job->sound = decode([&](std::span<Rgba> strip, int firstRow) {
        Put({job, {strip.begin(), strip.end()}, firstRow});
      });
    } catch (const std::exception&) {
      job->sound = false;  // on this thread it would end the app
    }
    Put({job});
  });
  // Splicing keeps the iterator `job` valid. If the thread can't start, the exception leaves
  // `jobs_` without a job that would never end.
  jobs_.splice(jobs_.end(), fresh);
}

void DecodingCrew::TakeUntil(const std::function<bool()>& isEnough) {
  while (!jobs_.empty() && !isEnough()) {
    Strip strip = Next();
    if (!strip.pixels.empty()) {
      strip.job->take(strip.pixels, strip.firstRow);
      continue;
    }
    Job job = std::move(*strip.job);
    job.thread.join();
    // Erased before `ended` is called, so that `ended` may itself call `Start`.
    jobs_.erase(strip.job);
    job.ended(job.sound);
  }
}

void DecodingCrew::Put(Strip strip) {
  std::unique_lock lock(mutex_);
  hasRoom_.wait(lock, [this] { return waiting_.size() < kMostWaiting; });
  waiting_.push_back(std::move(strip));
  hasStrips_.notify_one();
}

DecodingCrew::Strip DecodingCrew::Next() {
  std::unique_lock lock(mutex_);
  hasStrips_.wait(lock, [this] { return !waiting_.empty(); });
  Strip strip = std::move(waiting_.front());
  waiting_.pop_front();
  hasRoom_.notify_one();
  return strip;
}

}  // namespace engine
