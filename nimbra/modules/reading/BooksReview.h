#pragma once

#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/lesson/book/BookFigures.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace engine {
class RawImage;
class Text;
}  // namespace engine

namespace nimbra {

class MusicButton;
class PageFinger;
class WordMarker;

// The book once more, as a slideshow: the teacher reads page after page over quiet music.
class BooksReview final : public LessonModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }

 private:
  void OnInit() override;
  void SayStartSentence() override;
  Routine Story() override;
  void SayEndSentence() override;
  void OnDisable() override { EndMusic(); }  // also when the child leaves early

  void ChoosePages();
  void ShowPage(int next);
  void BringPage(int next);  // in place of the last one
  Routine ReadPage(int shown);
  void KeepLastPage(float seconds);
  void StartMusic();
  void SwitchMusic(bool on);
  void EndMusic();

  Ref<Text> page;
  Decoration<WordMarker> Marker;  // of what she says
  Ref<RawImage> rawImage;
  Decoration<SceneObject> Figures;  // lies over that picture
  Ref<PageFinger> Finger;           // shows once that they answer a touch
  Ref<SceneObject> rotation;        // swings while a page is read
  Ref<SceneObject> root;            // pops in with each page
  Ref<MusicButton> BgOff;

  std::vector<int> Pages;
  BookFigures figures_;
  bool _firstPage = true;
  std::optional<float> bgV;  // the music level that it found, until it has put that back
};

}  // namespace nimbra
