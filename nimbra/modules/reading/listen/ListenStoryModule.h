#pragma once

#include "nimbra/modules/reading/SpineBookModule.h"

namespace nimbra {

class MusicButton;
class PointerCoordinateCover;
class PrevPageButton;
class TurnPageGuildArea;

// The teacher asks about the cover, and then reads the book over quiet music. It turns by itself,
// or sooner at a tap. Nothing is recorded, and there are no stars.
class ListenStoryModule final : public SpineBookModule {
 public:
  void Describe(Fields& fields) override;
  void End() override;

 private:
  void OnInit() override;
  void OnStartSentenceFinish() override;
  Routine ZibboSpeak() override;

  Routine Story() override;
  Routine AskAboutCover();
  Routine ReadOn();
  Routine PrevPage();
  Routine ReadPage(int direction);
  Routine WaitForTurn();
  bool MoveToNextPage();  // false after the last

  Ref<MusicButton> _bgmBtn;  // without one there is no music
  Ref<Text> Author, Illustrator;
  Ref<SceneObject> ClickParentPos;
  Ref<PointerCoordinateCover> _PointerClickTrigger;
  Ref<TurnPageGuildArea> GuildArea;
  Ref<PrevPageButton> PrevPageBtn;

  int cover_ = 0;          // of the book in which she begins
  int CurrentPageNum = 0;  // among the pages shown
  bool coverIsOver_ = false;
  bool _nextPage = false;  // it waits to turn the page
};

}  // namespace nimbra
