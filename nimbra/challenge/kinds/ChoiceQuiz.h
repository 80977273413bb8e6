#pragma once

#include "nimbra/challenge/kinds/ItemQuiz.h"
#include "nimbra/challenge/windows/ChoiceWindow.h"

namespace nimbra {

class UserDataManager;

// The child taps one of several options before the time runs out.
class ChoiceQuiz final : public ItemQuiz {
 public:
  // Of one question, in their order. The target is heard between the last two.
  enum class Moment { BeforeDeal, AfterDeal, AnswerTime };

  // The course of a question, which hosts can tell by its reports.
  struct Flow {
    Items items = Items::Words;
    Moment progress = Moment::BeforeDeal;  // the course's bar advances
    Moment announce;                       // the host hears of the question
    Moment clock;                          // the reported time begins
    void (UserDataManager::*report)(const std::string& chosen, const std::string& target,
                                    int64_t start);
    bool timeOutWins = false;  // over a tap in the same frame
    bool timeOutDimsTarget = false;
    // The options are first letters. A time-out is then a plain wrong answer, and the word is
    // filled in instead of being said again.
    bool initials = false;
  };

  struct Rules {
    using Quiz = ChoiceQuiz;
    static constexpr int kOnePerOption = -1;

    Routine (*open)(Ref<ChoiceWindow>& ui);
    Flow flow;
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
  Routine Ask(int index, ChoiceWindow::Question question);
  void Reach(Moment moment, int index, const QuizItem& target);
  Routine AwaitChoice(int target);
  void Report(const ChoiceWindow::Question& question) const;
  Wait Say(const QuizItem& target, bool animated);
  ChoiceWindow::Question Deal(const std::vector<QuizItem>& pool, int index, int options) const;

  const Rules& rules_;
  Ref<ChoiceWindow> ui;
  std::optional<int> selected;
  int64_t startTime = 0;
};

}  // namespace nimbra
