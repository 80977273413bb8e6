/*
 * Fills in one step's name, count and bar, and switches its picture and effect.
 */
#include "nimbra/widgets/map/EachLine.h"

#include "engine/core/Fields.h"

namespace nimbra {

void EachLine::Describe(Fields& fields) {
  fields("Line", Line)("StartCount", StartCount)("LineProgress", LineProgress);
  fields("StepName", StepName)("StartImage", StartImage)("Box", Box);
  fields("StartNum", StartNum)("EffectGo", Optional(EffectGo));
}

void EachLine::ShowStart(const std::string& stepName, int startCount) {
  StartNum = startCount;
  StepName->SetText(stepName);
  StartCount->SetText(std::to_string(startCount));
  StartImage->SetActive(true);
}

void EachLine::ShowEffect() {
  if (EffectGo) EffectGo->SetActive(true);
}

// A full bar and no count picture mark the end; `ShowStart` brings the picture back but leaves the
// bar as it is.
void EachLine::StartHide() {
  SetProgress(1);
  StartImage->SetActive(false);
}

}  // namespace nimbra
