#pragma once

#include <string>

#include "nimbra/lesson/book/BookModule.h"

namespace nimbra {

class PrevPageButton;

// Goes through the book with the pointing hand. Before each page the teacher says what to do: the
// first of "command_sentence" on a cover, the second on a page.
class ReadAlongModule : public BookModule {
 public:
  void Describe(Fields& fields) override;

 protected:
  explicit ReadAlongModule(std::string mascotClip) : mascotClip_(std::move(mascotClip)) {}

  void OnInit() override;
  void OnStartSentenceFinish() override;
  Routine ZibboSpeak() override;

  Routine ReadOn();  // from the current page to the last; it runs as a `Round`
  virtual Routine ReadPage() = 0;
  virtual Routine LeavePage() = 0;  // for the next one, or for the one before

  Routine ShowPage(E_Sub_CDMode mode);             // turns to it if need be, and counts down
  std::optional<std::string> PageCommand() const;  // the utterance, if the list has one for it

 private:
  Routine LookAtPage();
  Routine PrevPage();
  void StepPage(int direction);

  Ref<SceneObject> ImageS;  // a decoration, while pages are read
  Ref<PrevPageButton> PrevPageBtn;

  const std::string mascotClip_;
  int CurrentPageNum = 0;  // among the pages shown
  int TurnIndexSet = -1;   // the page that the book shows
};

}  // namespace nimbra
