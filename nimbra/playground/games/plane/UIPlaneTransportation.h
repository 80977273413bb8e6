#pragma once

#include "engine/ui/Text.h"
#include "nimbra/playground/games/FreightWindow.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

class Airfield;

class UIPlaneTransportation final : public FreightWindow {
 public:
  Routine BGDeal();
  Routine DriveIn();
  Routine FinishTrip(bool leave);  // if it leaves, it comes back empty
  void SetContent(const Lecture::Word& rightWord, const std::vector<const Lecture::Word*>& words);
  RoutineHandle DownPlanMove(bool down);  // the row comes, or goes
  Routine EndAnimation();

 private:
  void InitTemplate() override;
  void InitModel() override;
  void ClickItem(FreightCard& card) override;
  Routine RowIn();
  void LayRow();

  Ref<Airfield> field_;
  Ref<Text> WordText;         // on the truck
  Ref<SceneObject> Balloons;  // rise with the plane
  float width_ = 0;           // of the window, in the field's units
  int places_ = 0;            // in the row
  float cardScale_ = 1;
};

}  // namespace nimbra
