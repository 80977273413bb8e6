#pragma once

#include <string>
#include <vector>

#include "engine/core/Decoration.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/games/album/BookPro.h"
#include "nimbra/games/album/PageContent.h"
#include "nimbra/games/kit/GameModule.h"

namespace nimbra {

// The book's pictures lie in an album, in any order. The teacher reads a page, and the child leafs
// to its photo and taps it.
class PhotoAlbumGameModule final : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }
  void ListAnswers(Answers& answers) const override;

 private:
  void OnInit() override;
  std::vector<int> ChoosePages();
  void FitBook();
  void SetContent_Pages(std::vector<int> pages);
  void ContentFadeIn() override;

  Routine Story() override;
  Routine OpenAlbum();
  Routine LaySnaps();
  Routine Ask(int page);
  Routine ZibboGoes();
  Routine CloseAlbum();
  Routine StickStickers();
  bool IsAsked(int page) const;
  void ClickItem(PageContent& content);
  void ShowHowToLeaf();

  void SetSentence(const std::string& line);
  Routine Reveal(std::string line, float seconds);

  Ref<BookPro> Book;
  Ref<SceneObject> Room;            // that it is fitted into
  int NumCount = 4;                 // questions at most
  Decoration<CanvasGroup> LineBox;  // below the book
  Ref<Text> WordSentence_text;
  Ref<SkeletonView> ZibboSpine;
  Ref<SceneObject> Effect02;  // in which Zibbo comes and goes
  Ref<SceneObject> CoverEffect, EndEffect;
  Refs<SceneObject> Snaps;           // beside the closed album
  Decoration<SceneObject> Desk;      // holds the tools that lie there otherwise
  Decoration<SceneObject> Stickers;  // for the finished album

  Refs<PageContent> photos_;      // from the front; the first lies on the third face
  std::vector<int> useIndexList;  // the pages to ask for
  int currentPage = 0;
  Ref<PageContent> clickContent;
  RoutineHandle lineEffect_;
};

}  // namespace nimbra
