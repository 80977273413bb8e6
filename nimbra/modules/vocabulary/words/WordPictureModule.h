#pragma once

#include "nimbra/lesson/module/LessonModule.h"

namespace nimbra {

class WordPicture;

// The base of modules that show one word after the other on a picture card. At the end of a word a
// second card, the moved one, takes its place, plays the word's animation and flies away.
//
//   Routine LookModule::Story() {
//     for (const int word : AvailableWords()) {
//       ShowWord(word);
//       SlideIn(ContentGO);
//       co_await SayWord(word);
//       ResetMoveImage();
//       co_await PlayWordAnimation();
//       co_await MovedImageOut();
//     }
//     CloseWords();
//   }
//
// It waits for a child who has gone away. `LessonModule.Parts.PictureCard` serves as either card.
class WordPictureModule : public LessonModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void End() override;

  // Each has a `WordPicture` on it or below.
  Ref<SceneObject> CartoonImage_Rect;
  Ref<SceneObject> MovedImage_Rect;
  Ref<Text> WordText;  // on the picture card, if it has a label
  Ref<Text> MovedWordText;
  Ref<SceneObject> MoveEndTransform;  // where the moved card flies
  Ref<SceneObject> Deck;  // lies below both while more words follow; none need lie there
  bool animated = true;   // false: the moved card shows the still picture too

 protected:
  void OnInit() override;

  void ShowWord(int word);  // on the picture card, and ready on the hidden moved card
  void ShowWord(int position, const Lecture::Word& word);  // a record from elsewhere, as a still
  void SlideIn(Ref<SceneObject> part);  // but for the first word, which came in with the content
  void ResetMoveImage();                // the moved card takes the picture card's place
  Completion PlayWordAnimation();       // over at once for a still picture
  virtual Routine MovedImageOut();
  Routine LetCheer();  // after the last card, where no end sentence gives the dance its time
  void CloseWords(bool review = false);  // the last line of a story

  int CurrentWord = -1;
  Ref<WordPicture> CartoonPicture;
  Ref<WordPicture> MovedPicture;
  bool slidesIn_ = false;  // at the next `SlideIn`
  int lastWord_ = -1;      // when its card flies away, the mascot's dance begins
  bool bows_ = false;      // the word's figure steps out of the card while its animation plays

 private:
  void LayCards(int word, const std::string& name);
  void ShowDeck();  // or take it away
  void PutMovedCardBack();

  Vec2 MoveStartPositon{0};  // from its anchors, so that it holds when the content is resized
};

}  // namespace nimbra
