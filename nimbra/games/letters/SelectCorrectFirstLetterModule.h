#pragma once

#include <vector>

#include "engine/core/Decoration.h"
#include "engine/motion/Curve.h"
#include "nimbra/games/kit/GameModule.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class LetterTile;
class WordPicture;

// A word lacks its first letter, and the child taps it among four, or drags it anywhere. It gives
// no stars and reports no choices.
class SelectCorrectFirstLetterModule final : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void ListAnswers(Answers& answers) const override;

 private:
  void OnInit() override;
  Routine ZibboSpeak() override;
  Routine Story() override;
  void DealIndexAndContent(int word);
  void SetTextContent(bool isAllWord);
  Routine FindRightTile();
  void RemindOfWord();
  void LayBlocks();
  static void TakeAway(LetterTile& tile);
  void GoHome(LetterTile* tile);
  Routine MoveToTran(Ref<LetterTile> tile, Ref<SceneObject> target);
  Routine ContentMove(Ref<SceneObject> content, float from, float to);
  void HangUp(WordPicture& photo);

  Refs<LetterTile> _allitems;  // each the child of its slot; its image is its block
  Ref<WordPicture> Picture;
  Ref<Text> WordText;
  Ref<SceneObject> ThePos;       // the blank, a child of the text
  Ref<SceneObject> Board;        // the word with its tiles
  Decoration<SceneObject> Wall;  // hidden at first: it would hide who plays around the title
  Refs<WordPicture> Photos;      // on the wall, for the words that are done
  Ref<SceneObject> Block;        // optional, hidden; the whole word is laid out with its copies
  Decoration<SkeletonView> Zibbo;
  Curve ItemCurveLine{{0, 0}, {1, 1}};
  float Speed = 5;  // of a tile's flight, in world units a second

  std::vector<int> _useIndexList;  // in the order of play
  int _currentIndex = 0;
  Ref<LetterTile> TheRightItem;
  Refs<SceneObject> blocks_;
  RoutineHandle rightFlight_;
};

}  // namespace nimbra
