#pragma once

#include <string>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/games/kit/GameModule.h"
#include "nimbra/games/kit/WordMess.h"

namespace engine {
class Image;
class SkeletonView;
}  // namespace engine

namespace nimbra {

// A plane brings a word, the child says it, and the mascot grows by three units: all at once for a
// right answer, or one for a wrong answer and two for whatever follows. The stars that count them
// are not the lesson's.
class ZibboGetBigerGameModule final : public GameModule {
 public:
  void Describe(Fields& fields) override;
  void End() override;

 private:
  void OnInit() override;
  void OnStartSentenceFinish() override;
  Routine Story() override;
  std::vector<WordMess> WordsOfLesson();

  Routine BringWord(std::string word, bool first);
  Routine PlaneFly(Ref<SceneObject> from, Ref<SceneObject> to);
  Routine SpineIn();
  Routine redLoop();
  Routine Measure();

  Routine Practise(WordMess word, bool isLast);
  Routine DownTime();
  void DyePoints(Color color);
  Routine ZiboSpine_Big(int bigNum, bool speak);
  Routine PlaneTurnText(float time);
  float MostScale() const;

  Routine Celebrate();
  Routine ThrowConfetti();

  Ref<SceneObject> scaleRect;             // as wide as the module for which the end figure is drawn
  Ref<SceneObject> Zibo, Red, EndFigure;  // at their feet, with their skeletons below
  Ref<SkeletonView> ZiboSpine, RedSpine, EndSpine;
  Decoration<SceneObject> EffectZibo;  // if not given, the mascot's first child
  Ref<SceneObject> effectPoint;
  Decoration<SceneObject> Head;  // the mascot's
  Decoration<SceneObject> Mark;  // shows its height on the measuring post
  float FlyTime = 2.4f;
  Ref<SceneObject> FlyRect, _flyStartPos, _flyToPos, _flyEndPos;
  Ref<Text> PlaneText;
  Decoration<SceneObject> Blank;  // on the banner until there is a word
  Ref<SceneObject> _StarRect, StarStartPos, StarEndPos;
  Refs<SceneObject> StarS;
  Ref<SceneObject> DownTimeBar;
  Refs<Image> DownTimePoint;
  Color _defaultColor, YellowColor;

  std::vector<WordMess> _allContent;
  int StarIndex = 0;  // the units that this word has had
};

}  // namespace nimbra
