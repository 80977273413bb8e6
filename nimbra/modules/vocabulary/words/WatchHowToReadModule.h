#pragma once

#include "nimbra/modules/vocabulary/words/WatchingModule.h"

namespace nimbra {

class CardAnim;

// The teacher reads each word, sounds it out, and reads it again slowly; then its picture appears.
class WatchHowToReadModule : public WatchingModule {
 public:
  void Describe(Fields& fields) override;

  Ref<CardAnim> _cardAnim;

 private:
  void OnInit() override;
  Routine ZibboSpeak() override;
  void ContentFadeIn() override;
  Routine Story() override;

  Routine ReadAndSpell(int word);
};

}  // namespace nimbra
