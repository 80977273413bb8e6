#pragma once

#include "nimbra/challenge/kinds/ItemQuiz.h"
#include "nimbra/challenge/windows/ChoiceWindow.h"

namespace nimbra {

// The child taps one of several options before the time runs out.
class ChoiceQuiz final : public ItemQuiz {
 public:
  // Of one question, in their order. The target is heard between the last two.
  enum class Moment { BeforeDeal, AfterDeal, AnswerTime };
  using Question = ChoiceWindow::Question;

  struct Choices {
    QuizItem answer;
    std::vector<QuizItem> others;  // as many as may be offered beside it
  };
  static Choices FromPool(std::vector<QuizItem> pool, const QuizItem& target);

  // The course of a question, which hosts can tell by its reports.
  struct Flow {
    Items items = Items::Words;
    Moment progress = Moment::BeforeDeal;  // the course's bar advances
    Moment announce;                       // the host hears of the question
    Moment clock;                          // the reported time begins
    void (*report)(const Question& question, std::optional<int> selected, int64_t start);
    Choices (*deal)(std::vector<QuizItem> pool, const QuizItem& target) = FromPool;
    bool timeOutWins = false;  // over a tap in the same frame
    bool timeOutDimsTarget = false;
    bool timeOutIsAnswer = false;   // a plain wrong one
    bool heardOnce = false;         // the target can't be heard again once the child has answered
    bool buttonMovesAfter = false;  // the target's first sound, not with it
  };

  struct Rules {
    using Quiz = ChoiceQuiz;
    static constexpr int kOnePerOption = -1;

    Routine (*open)(Ref<ChoiceWindow>& ui);
    Flow flow;
    unsigned offers = kClueText;  // what an option is: a picture, a text, or a voice
    // What a module's "option_count" and "time_limit" come to.
    int (*options)(int given) = [](int given) { return given; };
    float (*seconds)(float given) = [](float given) { return given; };
    int leastWords = 0;                    // with fewer it asks nothing
    float pause = 0;                       // before the answer time, where nothing is heard
    Moment playable = Moment::BeforeDeal;  // the play button begins to work
    bool glidesOut = false;
    float lingers = 0;  // after its window has gone
  };

  ChoiceQuiz(const Rules& rules, Variant variant) : ItemQuiz(variant), rules_(rules) {}

  Routine OnEnter() override { return rules_.open(ui); }
  Routine OnUpdate() override;
  Routine OnExit() override;

 private:
  Routine Ask(int index, Question question);
  void Reach(Moment moment, int index, const QuizItem& target);
  Routine AwaitChoice(int target);
  Wait Say(const QuizItem& target, bool animated);
  // Only items of the same book, and nothing that would be judged wrong though it is as right.
  Question Deal(std::vector<QuizItem> pool, const QuizItem& asked, int options) const;
  bool AreTwins(const QuizItem& item, const QuizItem& other) const;  // in what this quiz shows
  bool ShowsPictures() const { return (rules_.offers | variant_.clues) & kCluePicture; }

  const Rules& rules_;
  Ref<ChoiceWindow> ui;
  std::optional<int> selected;
  int64_t startTime = 0;
};

}  // namespace nimbra
