#include "nimbra/lesson/parts/TakeRecorder.h"

#include <algorithm>

#include "nimbra/framework/Logger.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/room/LessonRoom.h"

namespace nimbra {
namespace {

constexpr int kCorrection = 2;  // the type of such a recording

}  // namespace

Routine TakeRecorder::Prepare(std::string text, float delay, bool byButton) {
  if (delay > 0) co_await Seconds(delay);
  Print("BeginRecord - {0}", text);
  co_await Until([this] { return !module_.IsInPause; });
  if (byButton) co_await module_.ShowRecord();
}

RoutineOf<float> TakeRecorder::Record(Take take, float delay) {
  co_await Prepare(take.text, delay, take.byButton);

  const std::string file = LessonRoom::S().CurrentPrefix + take.file;
  RecordOptions options = take.filmed ? module_.Filmed(take.folder, file)
                                      : RecordOptions{.fileName = take.folder + file};
  options.keywords = take.keywords;
  options.onPartial = take.onPartial;
  if (take.onStart) {
    options.onStart = {&module_, [film = options.onStart, then = take.onStart] {
                         film();
                         then();
                       }};
  }
  // Its sound is gone from now on, whether or not this one gets a score.
  std::erase_if(scored_, [&](const Scored& old) { return old.folder == take.folder; });
  SaveLessonManager::S().RememberTake(take.folder, "");
  const float score = co_await module_.Evaluate(take.text, std::move(options), take.phonemes);
  scored_.push_back({take.folder, take.number, score});
  SaveLessonManager::S().RememberTake(take.folder, take.text);
  take.onScore(score);
  co_return score;
}

RoutineOf<float> TakeRecorder::RecordPhoneme(std::string phoneme, float delay, bool byButton) {
  co_await Prepare(phoneme, delay, byButton);
  co_return co_await module_.Evaluate(phoneme, {.type = kCorrection}, phoneme);
}

const TakeRecorder::Scored* TakeRecorder::Best() const {
  return scored_.empty() ? nullptr : &*std::ranges::max_element(scored_, {}, &Scored::score);
}

void TakeRecorder::SendBestPage(const TakeVideo& video) const {
  const Scored* best = Best();
  if (!best) return;
  UserDataManager& learner = UserDataManager::S();
  learner.VideoGenerate(learner.SavePath() + "/" + best->folder, video.id, video.imageUrl,
                        video.text, best->score, video.dubberID);
}

}  // namespace nimbra
