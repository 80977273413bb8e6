#pragma once

#include "nimbra/games/sentence/SentenceGame.h"
#include "nimbra/lesson/parts/PagePictures.h"

namespace engine {
class Button;
}

namespace nimbra {

// A module, whatever its name says. It reports nothing and has no hand, but each sentence earns
// three stars and a close look at its picture.
class SentenceGameModuleTest final : public SentenceGame {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnInit() override;
  void SayEndSentence() override;
  std::vector<int> ChooseIndexes(std::vector<float> scores) override {
    return BackSmallScoreIndex(scores);
  }
  void NextPage(int page) override;
  void OnPuzzleDone() override;
  void OnPageClosed() override;

  Ref<SceneObject> Radiance;     // the large picture
  Ref<Button> CloseRadianceBtn;  // over it, and locked: the picture closes by itself
  Ref<Text> Wordtext;            // the line's last word
  PagePictures pictures_;
};

}  // namespace nimbra
