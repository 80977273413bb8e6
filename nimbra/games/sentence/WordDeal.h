#pragma once

#include <string>
#include <vector>

#include "nimbra/course/Answers.h"
#include "nimbra/games/sentence/AroundWord.h"

namespace engine {
class Image;
}

namespace nimbra {

class AnimalDeeal;
class CreatWord;

// The board of the sentence game: it sends a line's pieces into its boxes, and judges their drops.
// The boxes are its children, and the panel with the line lies at its origin.
class WordDeal final : public Component {
 public:
  void Describe(Fields& fields) override;

  Event<> Pressed;
  Event<const AroundWord&, bool> Dropped;  // and whether it is in its slot
  Event<> ResectStart;                     // the sentence is whole

  void ShowSentence(const std::string& sentence);
  const CreatWord& Line() const { return *CreatW; }
  const AroundWord* LeadWord() const;  // the piece with the first box
  void ListAnswers(Answers& answers) const;

  static bool GetResult(Vec3 piece, Vec3 slot);
  void SetColor(Text& text, int index) const;
  Routine EndWordMove();  // `BGImage` fades, and the line glides to `TargetTran`

 private:
  void DealAroundWord(AroundWord& piece, int box);
  void WordMoving();
  Refs<AroundWord> EqualTo(const AroundWord& piece) const;
  void PointExit(AroundWord& piece);

  Ref<CreatWord> CreatW;
  Ref<AnimalDeeal> houzi;
  Refs<SceneObject> ParentText;  // the boxes: as many words fly at most
  AroundWord::Motion motion_;
  std::vector<Color> MovingColor;
  Ref<Image> BGImage;  // may be missing where `EndWordMove` is not used
  Ref<SceneObject> TargetTran;
  float ColorSpeed = 1, WordDownSpeed = 5;

  Refs<AroundWord> MovingText;  // still to be placed
};

}  // namespace nimbra
