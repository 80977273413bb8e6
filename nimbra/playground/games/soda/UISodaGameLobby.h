#pragma once

#include <string>
#include <vector>

#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace engine {
class RawImage;
class SkeletonView;
}  // namespace engine

namespace nimbra {

// The soda stand and its queue of bears.
class UISodaGameLobby final : public UUIAutoGenWindow {
 public:
  Routine ZibboAnim(std::string first, std::string second);
  Routine TimeCountDown();
  void SetContent(const std::string& url);
  Routine CardTextureDeal();
  RoutineHandle EvalRecordImage();  // the microphone, until its time bar has run out
  void HideEval();
  Routine DealBearState(int state);  // serves a soda of level 1, 2 or 3

 private:
  void InitTemplate() override;
  void InitModel() override;
  Routine ShowMicrophone();
  void ShowRecording(bool shown);
  Routine StepForward();

  Ref<SkeletonView> ZibboSpine;
  Ref<RawImage> CardTexture;
  Ref<SceneObject> BearPanel, EvalRecordPro;
  Refs<SkeletonView> BearList;
  int bearIndex = -1;  // the turn that was served last
  float bearSpace = 0;
  RoutineHandle evalCor;
};

}  // namespace nimbra
