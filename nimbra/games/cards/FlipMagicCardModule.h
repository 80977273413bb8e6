#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class TurningCard;
class WordPicture;

// A card shows a written word. The child reads it aloud, the card turns, and its picture comes to
// life and flies away.
class FlipMagicCardModule final : public LessonModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }

 private:
  void OnInit() override;
  Routine Story() override;
  Routine NextWord(int word);
  Routine Listen(int word);
  void Praise(float score);
  Routine Correct(int word);
  Routine CardTurnOver(int word);
  Routine MovedImageOut();

  Ref<TurningCard> Cardback;
  Refs<Text> Wordtext;  // on either side
  Ref<WordPicture> CartoonImage;
  Ref<WordPicture> MovedImage_GO;  // on a card that flies off
  Ref<SceneObject> MoveEndTransform;
  Decoration<SceneObject> Magic;    // glitters while the card turns
  Decoration<SkeletonView> Friend;  // is glad of it
  Color DefaultColor = kBlack;

  std::vector<int> AllIndexList;
};

}  // namespace nimbra
