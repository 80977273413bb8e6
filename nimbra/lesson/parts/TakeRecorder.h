#pragma once

#include <optional>
#include <string>
#include <vector>

#include "nimbra/lesson/module/Turn.h"

namespace nimbra {

class LessonModule;

// One try of the child at a word or a page. Later modules find it by its folder and file.
struct Take {
  std::string text;    // what is to be said
  std::string folder;  // below the learner's save folder, with its closing "/"
  std::string file;    // without the lesson's prefix and ".wav"
  int number = 0;
  bool byButton = true;  // a child who records by hand taps the microphone first
  bool filmed = true;
  std::optional<std::string> phonemes;
  std::string keywords;                    // a JSON text
  Callback<> onStart;                      // the microphone is open
  Callback<const std::string&> onPartial;  // "word:score,…" so far
  Callback<float> onScore;
};

// What the host needs beside a take to make a video of it.
struct TakeVideo {
  std::string id, imageUrl, text, dubberID;
};

// Records a module's takes, and knows the best one of the word or page at hand.
//
//   const Turn reading = SayPage(page);
//   const float score = co_await takes_.Record(take, reading.seconds - Const::S().VAD_START_TIME);
//   takes_.SendBestPage({.id = id, .imageUrl = picture, .text = line});
//   takes_.NextItem();
class TakeRecorder {
 public:
  struct Scored {
    std::string folder;
    int number = 0;
    float score = 0;
  };

  explicit TakeRecorder(LessonModule& module) : module_(module) {}

  // Waits `delay` seconds, offers the microphone, evaluates and gives the score. A take replaces an
  // earlier one in its folder, so where all share one, the best is the last.
  RoutineOf<float> Record(Take take, float delay = 0);
  // The practice of a single sound, which is neither kept nor filmed.
  RoutineOf<float> RecordPhoneme(std::string phoneme, float delay, bool byButton);

  const Scored* Best() const;  // the earlier of equals; null before the first score
  void SendBestPage(const TakeVideo& video) const;  // asks the host for the best take's video
  void NextItem() { scored_.clear(); }

 private:
  Routine Prepare(std::string text, float delay, bool byButton);

  LessonModule& module_;
  std::vector<Scored> scored_;
};

}  // namespace nimbra
