#pragma once

#include <string>
#include <vector>

#include "nimbra/games/kit/GameModule.h"
#include "nimbra/props/MovePart_UI.h"
#include "nimbra/props/beach/Beach.h"

namespace nimbra {

// The teacher reads a page, a big wave washes its words away, and the child drags each back to its
// place. Four pages at most: those that the child has read worst.
class SandBeachGame : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }
  void StartLesson() override;

 protected:
  struct Rules {
    float SpaceWigth;    // between two words, before scaling; the screen may set another
    float LineSpace;     // likewise
    float slideSeconds;  // of the sea; likewise
    // For beginners. The words come without punctuation and stay on the screen; the wave waits for
    // the reading; a hand shows the first move; a word is said when it moves, not when it is
    // pressed; drops are reported; and the mascot cheers.
    bool levelOne;
  };
  explicit SandBeachGame(Rules rules) : rules_(rules) {}

 private:
  void OnInit() override;
  std::vector<int> ChoosePages();
  std::vector<std::string> WordsOf(int page) const;
  float WordScale() const;
  void LayOut(const std::vector<SceneObject*>& slots, float scale) const;

  Routine Story() override;
  Routine BG_LerpIn();
  Routine PlayPage(int page);
  void Write(int page);
  Routine WashOut();
  void PointWordSpeak(int page, const std::string& word);
  void Judge(BeachWord& word);

  Rules rules_;
  Ref<Beach> Shore;
  Refs<MovePart_UI> BGLerpIn_Items;
  float RightDis = 120;  // a word that is dropped this near its slot is placed
  float WordScal = 1;    // on a pad
  std::vector<int> pages_;
  bool _firstSpeak = true;
  Turn wordClip_;
};

}  // namespace nimbra
