#pragma once

#include "nimbra/Engine.h"
#include "nimbra/lesson/parts/PhonicsSplit.h"

namespace engine {
class CanvasGroup;
}

namespace nimbra {

class LessonModule;
class PhonicsRow;

// Builds a word from its parts: the root rises and is said twice, the side parts join it, the
// teacher reads the whole word, and all fly to the word's place.
class PhonicsPanel : public Component {
 public:
  void Describe(Fields& fields) override;

  void Init(LessonModule* lessonModule);
  // A word without a root is over at once.
  Routine SetWord(int index, Callback<> action = {});

 private:
  SceneObject* Label(int place) const;
  Routine ShowRoot(PhonicsSplit split);
  Routine JoinParts(PhonicsSplit split, Vec3 rootPlace);
  Routine FlyToWord();

  Ref<PhonicsRow> _textRoot;
  Ref<SceneObject> _wordPos;
  Ref<CanvasGroup> _canvasGroup;

  Ref<LessonModule> _lessonModule;
  Vec3 _middlePos{0};  // as the screen has it
};

}  // namespace nimbra
