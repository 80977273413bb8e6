#pragma once

#include <string>

#include "engine/draw/Image.h"
#include "engine/ui/Text.h"
#include "nimbra/Engine.h"

namespace nimbra {

// One step of a path: its name, a count with its picture, and a bar.
class EachLine : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<Image> Line;
  Ref<Text> StartCount;
  Ref<Image> LineProgress;
  Ref<Text> StepName;
  Ref<SceneObject> StartImage;
  Ref<SceneObject> Box;
  int StartNum = 0;           // the count last shown
  Ref<SceneObject> EffectGo;  // may be left out

  void SetProgress(float Pro) { LineProgress->fillAmount = Pro; }
  void ShowStart(const std::string& stepName, int startCount);
  void ShowEffect();
  void StartHide();  // the step is done
};

}  // namespace nimbra
