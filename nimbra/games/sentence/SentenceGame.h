#pragma once

#include <vector>

#include "nimbra/games/kit/GameModule.h"
#include "nimbra/games/sentence/WordDeal.h"
#include "nimbra/lesson/book/BookFigures.h"

namespace engine {
class RawImage;
}

namespace nimbra {

// For three pages, those that the child read worst, she reads the line, its words fly off, and the
// child drags them back.
class SentenceGame : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }
  void StartLesson() override;
  void ListAnswers(Answers& answers) const override { Deal->ListAnswers(answers); }

 protected:
  static constexpr int kPages = 3;

  // The positions of all scores, the lowest first; 0, 1 and 2 if there are fewer.
  static std::vector<int> BackSmallScoreIndex(const std::vector<float>& scores,
                                              const std::vector<int>& favoured = {});

  // Of the reading scores; the first three are played. Position k stands for page k + 1, and is
  // passed over if that has no line, or is a further book's cover that the range doesn't name.
  virtual std::vector<int> ChooseIndexes(std::vector<float> scores) = 0;
  virtual void NextPage(int page) = 0;  // reads it, and shows it with `ShowPage`
  virtual void OnDrop(const AroundWord& /*piece*/, bool /*right*/) {}
  virtual void OnPuzzleDone() {}
  virtual void OnPageClosed() {}
  void ShowPage(int page, std::shared_ptr<Texture> picture);
  void InviteToPiece();  // until the next page, a waiting child sees where one belongs

  Ref<SceneObject> BgObject;  // each child is a frame with a picture
  Ref<WordDeal> Deal;

 private:
  void ChoosePages();
  Routine Story() override;
  void StandCheerOnPlank();

  std::vector<int> pages_;
  Ref<RawImage> ShowPageTexture;
  Ref<SceneObject> figuresPlace_;  // in it; its screen may have none
  BookFigures figures_;
  RoutineHandle invitation_;
  bool sentenceIsWhole_ = false, pageIsClosed_ = false;
};

}  // namespace nimbra
