#pragma once

#include "nimbra/games/sentence/SentenceGame.h"

namespace nimbra {

// It prefers the pages of its range, reports pages and drops, and gives no stars.
class SentenceGameModule final : public SentenceGame {
 public:
  void Describe(Fields& fields) override;
  void StartLesson() override;

 private:
  void OnStartSentenceFinish() override;
  std::vector<int> ChooseIndexes(std::vector<float> scores) override;
  void NextPage(int page) override;
  void OnDrop(const AroundWord& piece, bool right) override;
  void OnPuzzleDone() override;

  Ref<Text> Author;  // shows the course's name
};

}  // namespace nimbra
