#pragma once

#include "nimbra/modules/reading/along/ReadAlongModule.h"

namespace nimbra {

// The child reads each page alone, once, while the teacher only moves her lips. A page that fails
// earns one star, and she reads it aloud.
class ReadAloneModule final : public ReadAlongModule {
 public:
  ReadAloneModule() : ReadAlongModule("MonsterSound/ReadAlone") {}

 private:
  void OnInit() override;
  Routine Story() override;
  Routine ReadPage() override;
  Routine LeavePage() override;
  Routine Introduce(E_Sub_CDMode mode);
  RoutineOf<bool> ChildReads();  // true if the try has passed
  Routine TeacherRead();

  TakeRecorder takes_{*this};
};

}  // namespace nimbra
