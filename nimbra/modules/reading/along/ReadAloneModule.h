#pragma once

#include "nimbra/modules/reading/along/ReadAlongModule.h"

namespace nimbra {

// The child reads each page alone, once, while the teacher only moves her lips. A page that fails
// earns one star, and she reads it aloud.
class ReadAloneModule final : public ReadAlongModule {
 public:
  enum ModuleStep {
    None,
    StartSentence,
    Repeat,
    Command,
    WordCommand,  // this one and the next two are never entered
    ReadWord,
    RepeatWord,
    EndSentence,
    CommandSentence,
    Read
  };

  ReadAloneModule() : ReadAlongModule("MonsterSound/ReadAlone") {}

 private:
  void OnInit() override;
  Routine Story() override;
  Routine ReadPage() override;
  Routine LeavePage() override;
  Routine Introduce(ModuleStep reader);
  Routine ChildReads();
  Routine TeacherRead();

  TakeRecorder takes_{*this};
  bool _readTogetherAgain = false;  // the child's try has failed
};

}  // namespace nimbra
