#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/Engine.h"
#include "nimbra/schema/Messages.h"

namespace engine {
class Text;
}

namespace nimbra {

class WordPicture;

// A card of the week's review. While it is picked its word is seen large, and its picture moves; a
// small tab stays.
class CWVReviewWordItem final : public Component {
 public:
  void Describe(Fields& fields) override;

  // Unseen at first.
  void Init(const Lecture::Word& word, const std::string& text, int column, bool isUp);
  void BGScale(bool isToBig);  // true: it pops in; false: it settles after a pick
  void SetPicked(float share);
  void Move(bool moves);
  void MakeRoom(bool makes);  // for a picked neighbour, whose name is the only one to be read
  void ShowWord();            // its tab
  void Win();                 // a star on its corner
  void GC();

 private:
  const Lecture::Word* word_ = nullptr;
  Ref<Text> UpText, DownText;  // each on a panel of its own
  Ref<WordPicture> cardTexture;
  Ref<SceneObject> bgScale;
  Ref<SceneObject> Star;         // stays once it was won
  Decoration<SceneObject> Tab;   // with what was said
  Decoration<SceneObject> Said;  // stays once it was picked
  Ref<SceneObject> Frame;        // while it is picked
  Decoration<Text> SaidText;
  Ref<SceneObject> turnScaleTextRect;  // the one of the panels that is used
};

}  // namespace nimbra
