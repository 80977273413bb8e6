#pragma once

#include "nimbra/challenge/base/Challenge.h"
#include "nimbra/challenge/windows/QuizItem.h"
#include "nimbra/framework/UIManager.h"

namespace nimbra {

// A quiz that asks for the challenge's words or pages, one after the other and each once.
class ItemQuiz : public Challenge {
 public:
  enum class Items { Words, Pages };

  // What a session type adds to the rules of its kind.
  struct Variant {
    unsigned clues = 0;
    const char* guide = nullptr;  // the mascot's explanation
  };

  // Opens a window of that class; throws without its screen.
  template <class Window, class Base>
  static Routine Open(Ref<Base>& ui) {
    const auto load = UIManager::S().OpenUIPanelAsync<Window>(RenderType::AutoScale);
    co_await load;
    ui = &*load.Panel();
  }

 protected:
  explicit ItemQuiz(Variant variant) : variant_(variant) {}

  // What has a text, in the order in which it is to be asked.
  std::vector<QuizItem> Written(Items items) const;
  // Without what lacks the picture or the voice that the quiz `needs`, or all of its `clues`.
  std::vector<QuizItem> Askable(std::vector<QuizItem> items, unsigned needs, unsigned clues) const;
  int QuestionsFor(const std::vector<QuizItem>& pool) const;
  void Announce(int index, const QuizItem& item) const;  // to the host
  float Play(const QuizItem& item) const;
  Routine Guide(int index);  // before the first question

  const Variant variant_;

 private:
  bool PassesOver(const QuizItem& item, const char* lack) const;  // and says so
};

}  // namespace nimbra
