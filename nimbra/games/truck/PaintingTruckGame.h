#pragma once

#include <vector>

#include "nimbra/games/kit/GameModule.h"
#include "nimbra/props/Airfield.h"

namespace nimbra {

// The teacher reads a page, and the child taps its picture on the rail, which flies onto the truck.
// After four rounds at most, a plane takes the truck away.
class PaintingTruckGame : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }
  void ListAnswers(Answers& answers) const override;

  void SpeakTheSentence();  // again, while rounds remain

 protected:
  struct Rules {
    int pictures;  // in a round
    int fewestPages;
    HandBudget hand;
    float pileStep;  // between two pictures on the truck
    // For beginners. Taps count while she still reads; the hand comes at once and stays until the
    // right one; one thing moves at a time; and the last round is praised before the cheering.
    bool levelOne;
  };
  explicit PaintingTruckGame(Rules rules) : rules_(std::move(rules)) {}

 private:
  void OnInit() override;
  Routine Story() override;
  std::vector<int> PagesOfRound() const;
  void MeasureRow(float pictureWidth);
  void DealMessage();
  void LayRow();
  Routine PlayRound();
  Routine PopUp();
  void Judge(FreightCard& card);
  Routine LoadTruck();
  Routine Celebrate();

  const Rules rules_;
  Ref<Airfield> Field;
  float ItemScale = 1;      // of the pictures in the row, on a pad
  bool bgCanMove = false;   // the land passes from the start
  float scale_ = 1;         // that they have on this screen
  float pop_ = 1;           // and of this, once they may be tapped
  float ItemWidth = 0;      // of a picture's place in the row; 0 until the first is made
  std::vector<int> pages_;  // what the other pictures are drawn from
  std::vector<int> toAsk_;  // the last is this round's
  Refs<FreightCard> cards_;
  Ref<FreightCard> right_;
};

}  // namespace nimbra
