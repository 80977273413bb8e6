#pragma once

#include "nimbra/modules/vocabulary/words/WatchingModule.h"

namespace nimbra {

class WordAnim;

// The teacher reads each word below its picture, spells it by letters and by sounds, and reads it
// again.
class WatchHowToSpellModule : public WatchingModule {
 public:
  void Describe(Fields& fields) override;

  Ref<WordAnim> _wordAnim;

 private:
  void OnInit() override;
  Routine Story() override;

  Routine TeacherRead();
};

}  // namespace nimbra
