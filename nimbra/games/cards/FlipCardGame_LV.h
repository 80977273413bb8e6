#pragma once

#include "nimbra/games/kit/GameModule.h"

namespace nimbra {

class MemoryBoard;

// The memory game with pictures of the study words.
class FlipCardGame_LV : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }

 protected:
  std::string LeadKey = "FlipGame_LV";

 private:
  void OnInit() override;
  void OnStartSentenceFinish() override;
  Routine Story() override;

  Ref<MemoryBoard> Board;
  std::vector<int> Orderlist;  // the first ones are dealt
};

}  // namespace nimbra
