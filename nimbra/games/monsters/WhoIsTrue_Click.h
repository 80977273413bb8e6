#pragma once

#include <array>
#include <string>

#include "engine/core/Decoration.h"
#include "nimbra/props/JustClickBase.h"

namespace engine {
class SkeletonView;
class Text;
}  // namespace engine

namespace nimbra {

class PointingHand;
class WordPicture;

// A monster with a picture over its head and a word at its feet.
class WhoIsTrue_Click final : public JustClickBase {
 public:
  void Describe(Fields& fields) override;

  Ref<SkeletonView> MonsterSpine;
  Ref<PointingHand> HandSpine;
  Ref<Text> TheWord;

  void Init(int picturedWord, const std::string& label, bool isRight);  // still covered
  Routine Uncover();
  Routine PopLabel();  // then it takes a tap
  Routine Cover();
  void ShowResult(Color errorColor);
  Routine Rejoice(int word, std::string label);  // and holds that up

 private:
  void ShowPanel(bool show);
  void ShowWordAgain();
  Routine TurnSign(Vec2 opening);

  Ref<WordPicture> Card;
  Decoration<SceneObject> Sign;  // its picture is on the other side of its cover
  Decoration<SceneObject> Back;
  Ref<SceneObject> _maskRect;
  Ref<SceneObject> _hideGo;
  RefArray<SceneObject, 2> Results;  // right, wrong
  RefArray<Text, 2> Verdicts;        // the word, as each of them shows it
  Ref<SceneObject> EffectXin;
  Ref<SceneObject> TextStartPos;

  std::string pictured_;  // the word of its picture
};

}  // namespace nimbra
