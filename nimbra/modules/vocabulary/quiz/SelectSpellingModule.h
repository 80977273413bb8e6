#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/course/Answers.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class ColouringPicture;
class SelectWordDragItem;

// The child finds a drawing's word among three tiles, and so colours it in. A word is worth three
// stars, less one for each wrong try, but at least one. It waits for the child without a limit, and
// meanwhile the tiles only wobble now and then.
class SelectSpellingModule final : public LessonModule, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void StartLesson() override;
  void End() override;
  void ListAnswers(Answers& answers) const override;

  // --- For its tiles ---

  int StartNum = 3;  // the stars that this word is still worth

  Turn TeacherSpeakWord(int index);  // and the tiles keep still
  void ResectShake();
  void SelcetRight(int index) { chosen_ = TeacherSpeakWord(index); }
  void ItemNoMove();

 private:
  void OnInit() override;
  Routine Story() override;
  void SetOut(int word);
  std::vector<int> OtherWords(int count) const;
  void OpenTiles();
  bool TakesMoves() const;
  Routine WaitForChoice();
  Routine ExplainAgain();
  Routine Reward();
  Routine DrawUnderline(float seconds);

  Ref<SceneObject> Board;     // all that belongs to a word
  Ref<SceneObject> Exercise;  // of it, what the next one replaces
  Ref<ColouringPicture> Colouring;
  Ref<Text> WordText;  // its parent is the slot
  Refs<SelectWordDragItem> Item;
  float ShowTime = 1;           // of the colours
  Ref<SkeletonView> MoveImage;  // a friend, who goes to the tiles when they open
  Ref<SceneObject> StartPos, EndPos;
  Decoration<SceneObject> Underline;  // which the friend draws below the right word

  std::vector<int> words_;
  int CurrentWord = -1;
  std::optional<Turn> chosen_;  // her reading of the right tile
  RoutineHandle underlining_;
  bool CanShake = false;
  float RecordTime = 0;  // since the tiles last shook
};

}  // namespace nimbra
