#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace nimbra {

class ClassOpenPanel;

// Opens a lesson: the teacher greets the child, who looks at the cover; then the cover gives way.
class StartClassModule : public LessonModule {
 public:
  void Describe(Fields& fields) override;

  Decoration<SceneObject> Greeter;  // seen where no cover hides it

  void End() override;
  Routine ZibboSay();  // the mascot's own greeting, for a screen whose animation asks for it

 private:
  void OnInit() override;
  void SayStartSentence() override;
  void PlayZibboModuleStart() override;
  void PlayZibboModuleStartEnd() override {}
  void OnEndSentenceFinish() override;

  template <class Panel>
  Panel* OpenCover();
  void ShowFirstPage();
  void ShowFirstWord();
  Callback<> GoOn();

  Ref<ClassOpenPanel> cover_;
};

}  // namespace nimbra
