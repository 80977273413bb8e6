#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "nimbra/games/kit/GameModule.h"

namespace engine {
class Animator;
class SkeletonView;
struct Sprite;
}  // namespace engine

namespace nimbra {

class Butterfly;
class LetterPlace;
class LetterTile;
class MovePart_UI;
class PointingHand;

// A caterpillar spells a word that begins with one of the lesson's letters, and loses that letter.
// The child puts it back; the caterpillar becomes a pupa, and at a tap a butterfly.
class CaterpillarGameModule final : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void ListAnswers(Answers& answers) const override;

 private:
  struct LetterWord {
    int letter;             // the lesson's word
    std::string utterance;  // its id
    std::u32string text;
  };

  void OnInit() override;
  void ListLetterWords();
  void ControlScale();

  Routine Story() override;
  void SayEndSentence() override;
  void ShowWord(const std::u32string& word);
  void GrowTo(int letters);
  void SitOnLeaf();
  std::string GetWordColor(char32_t letter, int position) const;
  Routine HeadSpineAnim();
  Routine StartPlay();
  Routine Introduce();
  Routine WaitForLetter();
  void PointDownDeal();
  void PointUpDeal();
  Routine Pupate();
  Routine Hatch();

  // --- The caterpillar ---
  Refs<SceneObject> AllItemS;  // its segments; the first is `TargetItem`'s
  int segmentsOnLeaf_ = 0;  // of its full size; a longer word gives it more, and makes it smaller
  int letters_ = 0;
  Ref<LetterPlace> TargetItem;
  Ref<LetterTile> DragItem;
  Ref<SceneObject> DownRect;  // where the letter comes to lie, and its size there
  Ref<SkeletonView> HeadSpine;
  Ref<Animator> CaterplillarAnimator;
  Ref<SceneObject> _caterpillarRect;  // scaled to the screen; its parent shifts with the word
  std::array<std::string, 2> ColorList;
  std::shared_ptr<Sprite> NextRound_sprite, NextDragBG_sprite;
  float OneItemDis = 100;
  float DownScale = 1.4f;  // of a letter on a pad's ground

  // --- What it becomes ---
  Ref<SceneObject> Effect02;
  Ref<SkeletonView> EggSpine;
  Ref<PointingHand> HandClick;
  RefArray<SceneObject, 2> EffectTurn;  // of the first two rounds
  Ref<Butterfly> TheButterfly;

  // --- Around it ---
  Ref<SkeletonView> LeafSpine, ZibboSpine;
  Ref<SceneObject> Snail;  // on the tip of the leaf
  Ref<MovePart_UI> _zibboPart;
  Ref<SceneObject> ScaleRect;  // the size of screen that it was drawn for
  Ref<SceneObject> LeftTree, DownBG;

  std::vector<LetterWord> words_;
  int _gameTime = 0;  // rounds finished
  bool isIpad = false;
  float _caterpillarScale = 1;
  float _theCaterpillarScale = 1;  // beside it, by the word
  Turn slowReading_;
};

}  // namespace nimbra
