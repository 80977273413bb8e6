#pragma once

#include <vector>

#include "nimbra/games/vehicles/VehicleGame.h"
#include "nimbra/props/railway/Railway.h"

namespace nimbra {

class Train_UI_LayOut;

// Each car of a train names a word, and the child drags the pictures onto their cars. With more
// than four words a train comes at noon, with more than five another at night. There are no stars.
class VocabularyTrainGameModule : public VehicleGame {
 public:
  VocabularyTrainGameModule() : VocabularyTrainGameModule({"TrainGame", false, 5}) {}

  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

 protected:
  struct Variant {
    const char* leadKey;
    bool listening;     // the cars have no words: she names one after the other
    int laterPictures;  // from the second train on
  };
  explicit VocabularyTrainGameModule(Variant variant) : variant_(variant) {}

 private:
  void OnInit() override;
  Routine Story() override;
  void DealRound(int pictures);
  Routine Arrive(Railway::Time time);
  Routine Leave(float seconds);
  Routine LoadByReading();
  Routine LoadByListening();
  void Ask(const TrainCar& car);
  void InviteToCards();
  void ShowHand();

  void Press(CargoCard& card);
  void Release(int index);
  void Load(CargoCard& card, TrainCar& car);
  void ReadPlate(const TrainCar& car);

  const Variant variant_;
  Ref<Railway> Line;
  Ref<Train_UI_LayOut> layOut;
  float DownLine_Speed = 400;

  std::vector<int> AllIndexList;  // the words to play with
  Refs<TrainCar> cars_;           // those in use; `TheIndex` is their word
  int TextureCount = 0;           // this round's pictures
  int RecordTextureCount = 0;     // of which so many are loaded
  bool CanDrag = false;
  double askedAt_ = 0;
};

}  // namespace nimbra
