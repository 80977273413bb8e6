#pragma once

#include <optional>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/games/kit/GameModule.h"
#include "nimbra/lesson/parts/PhonicsSplit.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class ColouringPicture;
class PhonicsDragItem;
class PhonicsRow;

// A word's parts scatter, and the child drags each back onto its slot. Then the word's line drawing
// gets its colours.
class PhonicsDragModule final : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void ListAnswers(Answers& answers) const override;

  // Whether that direction is at least 60 degrees from all that are taken.
  static bool IsAngleOK(int angle, const std::vector<int>& taken);

  void ResectShake();  // the parts shake in four seconds, also after a press
  void ItemNoMove();   // no part takes a press any more

 private:
  void OnInit() override;
  Routine Story() override;
  PhonicsSplit SplitOf(int word) const;
  void SetWord(int word);
  void SetItemPosition();
  std::vector<Vec3> Scatter(bool mayCover);  // in the world, like the next
  std::optional<Vec3> FreePlaceNear(Vec3 place, Vec2 half, std::vector<Rect> taken) const;
  Routine WaitForParts();
  Routine ExplainAgain();
  void TeacherSpeakWord(int index);
  bool ReadTheSame(const PhonicsDragItem& item, const PhonicsDragItem& other) const;
  PhonicsDragItem* PartForSlotUnder(PhonicsDragItem& item);
  void PutUpDeal(PhonicsDragItem& item);
  bool AllPlaced() const;
  Routine ReadWholeWord();
  Routine SetImageColor();

  Ref<ColouringPicture> Colouring;
  Ref<Text> WordText;
  Decoration<SceneObject> WordPlate;  // behind it
  Ref<PhonicsRow> _textRoot;
  Ref<SceneObject> _targetRoot;  // at the same place as the row
  Refs<PhonicsDragItem> Item;
  Ref<SceneObject> StartPos;  // the middle of the ring that the parts scatter on; its scale counts
  Decoration<SceneObject> Easel;    // the parts lie on both sides of it
  Decoration<SkeletonView> Friend;  // paints while the colours come
  Decoration<SceneObject> Brush;    // which reaches from his hand to the picture
  float Randius = 400;
  float ShowTime = 10;

  std::vector<int> words_;  // those that have parts
  int CurrentWord = -1;
  PhonicsSplit split_;
  bool CanShake = false;
};

}  // namespace nimbra
