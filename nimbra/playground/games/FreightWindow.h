#pragma once

#include <string>
#include <vector>

#include "nimbra/course/Answers.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace nimbra {

class FreightCard;

// A game's window with a row of pictures, of which the right one is loaded on a vehicle.
class FreightWindow : public UUIAutoGenWindow, public AsksChild {
 public:
  Callback<bool> clickCallBack;  // whether a tap was right

  void ItemCanClick(bool canClick);
  void ListAnswers(Answers& answers) const override;

 protected:
  virtual void ClickItem(FreightCard& card) = 0;  // shows what comes of it

  FreightCard* AddCard(SceneObject* row, const std::string& pictureUrl, bool isRight);

  Refs<FreightCard> row_;  // that are not loaded
};

}  // namespace nimbra
