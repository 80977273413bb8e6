#pragma once

#include <vector>

#include "nimbra/games/vehicles/VehicleGame.h"

namespace nimbra {

class Railway;
class TrainCar;

// For each car of a train the teacher says a word, and the child taps its picture on the belt.
// Every train comes at another time of day. There are no stars.
class TrainGame : public VehicleGame {
 public:
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override { ListTaps(answers, CurrentIndex); }

  int GameCount = 2;              // trains; the day has room for three
  bool HasEndingCardAnim = true;  // the last train leaves too

 protected:
  struct Level {
    const char* leadKey;
    CargoCard::Look laterTrains;  // the first has the animated cards
  };
  explicit TrainGame(Level level) : level_(level) {}

 private:
  void OnInit() override;
  Routine Story() override;
  Routine LoadTrain(CargoCard::Look look);
  Routine LoadCar(Ref<TrainCar> car, bool isLast);
  void DealCards(CargoCard::Look look);
  Routine BringCards();
  Routine SayTheWord();
  Completion Reject(CargoCard& card);  // until she has said her doubt
  void ReportTap(const CargoCard& card) const;

  const Level level_;
  Ref<Railway> Line;
  Refs<SceneObject> Places;  // on the belt: for the word's card and the others
  float BGLerpTime = 0.5f;
  float CarLerpTime = 0.5f;
  Color DeepColor{0.6f, 0.6f, 0.6f, 1};

  int CurrentIndex = 0;     // the word that is asked for
  Refs<CargoCard> onBelt_;  // from left to right
  bool repeats_ = false;    // she has said the word once, or as far as she was let
};

}  // namespace nimbra
