#pragma once

#include "nimbra/challenge/kinds/ItemQuiz.h"
#include "nimbra/challenge/windows/ReadingWindow.h"

namespace nimbra {

// The child reads a word or a line aloud. Where the picture is no clue, it is covered until then.
class ReadingQuiz final : public ItemQuiz {
 public:
  struct Rules {
    using Quiz = ReadingQuiz;

    Routine (*open)(Ref<ReadingWindow>& ui);
    Items items;
    float (*seconds)(float given) = [](float given) { return given; };  // of "time_limit"
    bool playButton = true;     // for beginners, who may hear it first
    bool takesBreath = false;   // before the first recording too, not only after the play button
    bool revealsFirst = false;  // the picture is uncovered before the answer counts
  };

  ReadingQuiz(const Rules& rules, Variant variant) : ItemQuiz(variant), rules_(rules) {}

  Routine OnEnter() override { return rules_.open(ui); }
  Routine OnUpdate() override;
  Routine OnExit() override;

 private:
  Routine Ask(int index, QuizItem item);
  Routine Listen(QuizItem item);
  Routine Record(QuizItem item, bool afterBreath);
  Routine Judge(QuizItem item);
  bool Covered() const { return !(variant_.clues & kCluePicture); }

  const Rules& rules_;
  Ref<ReadingWindow> ui;
  std::optional<float> playTime;  // of the voice that the child has asked for
  std::optional<float> res;       // the score
  double deadline_ = 0;
};

}  // namespace nimbra
