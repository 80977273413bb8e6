#pragma once

#include "nimbra/modules/vocabulary/session/VocabTeachingSession.h"

namespace nimbra {

// The first level teaches one new word, whose card lies beside those of the words that the child
// knows. It leaves single sounds alone, and asks for no reading without the teacher.
class VocabTeachingSession_Lv0 : public VocabTeachingSession {
 public:
  VocabTeachingSession_Lv0();

 private:
  void InitCards() override;
  bool IsLastCard() const override { return _studiedList.size() == 2; }

  std::vector<int> _studiedList;
};

}  // namespace nimbra
