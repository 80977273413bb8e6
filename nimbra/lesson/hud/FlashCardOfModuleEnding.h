#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// Deals word cards onto a pile between a module's end and the next module.
class FlashCardOfModuleEnding : public Component {
 public:
  void Describe(Fields& fields) override;

  Refs<SceneObject> Points;  // where the cards come from, in turn
  int CardCount = 0;         // so many of the lesson's first words; no lesson deals any at present

  void Init() { _initPos = object->Position(); }
  // Calls back after the last card; without cards, inside this call.
  void ShowCards(bool review, Callback<> callBack);
  void ResetCards();  // also ends a deal that is under way

 private:
  SceneObject* MakeCard(int word);
  Routine Deal(Refs<SceneObject> cards);
  void EndDeal() { std::exchange(ShowCardCallBack, nullptr)(); }

  Vec3 _initPos{0};
  Refs<SceneObject> _cardList;
  RoutineHandle Corou;
  Callback<> ShowCardCallBack;
};

}  // namespace nimbra
