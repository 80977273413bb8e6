#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "nimbra/course/Answers.h"
#include "nimbra/props/beach/BeachSlot.h"
#include "nimbra/props/beach/Crab.h"
#include "nimbra/props/beach/Surf.h"
#include "nimbra/sound/SoundHandle.h"

namespace engine {
class RawImage;
class SkeletonView;
class Texture;
}  // namespace engine

namespace nimbra {

// A sentence in the sand, whose words the sea takes, and the mascot who shows its picture.
//
//   beach->Write(words, {}, layOut);
//   for (BeachWord* word : beach->Words) word->Released.Add(this, [=] { Judge(*word); });
//   co_await beach->Sea->BigWave();
//   beach->WashOut(beach->Words);
class Beach final : public Component, public AsksChild {
 public:
  using LayOut = std::function<void(const std::vector<SceneObject*>& slots)>;

  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

  Ref<Surf> Sea;
  Ref<Crab> YellowCrab;
  Ref<SkeletonView> Zibbo;
  Ref<SceneObject> FixationTextParent;  // of the slots
  Refs<BeachSlot> Slots;                // in the sentence's order
  Refs<BeachWord> Words;

  // Replaces the sentence. `layOut` places and scales the slots, which are as large as their texts;
  // it does so again whenever the screen has changed.
  void Write(const std::vector<std::string>& words, BeachWord::Manner manner, LayOut layOut);
  // As many of them as there are points, each to a random one; the first may be given its own.
  // Over when they have arrived.
  RoutineHandle WashOut(Refs<BeachWord> words, SandBeachPoint_LV* first = nullptr);
  void Place(BeachWord& word, BeachSlot& slot);
  int WordsAway() const { return away_; }

  void SetPicture(std::shared_ptr<Texture> picture);  // it is seen once he has raised his sign
  // He says what to do, and then raises it. If the teacher cuts him short, he says it once more
  // when she is quiet, unless a word has found its place meanwhile.
  void RaiseSign(std::function<SoundHandle()> say);
  void Rejoice();  // without the sign

 private:
  // Words that were washed away together.
  struct Flotsam {
    Refs<BeachWord> words;
    int inRow = 1;
  };

  void OnCreate() override;
  void FollowScreen();
  void Spread(const Flotsam& flotsam);
  float RowHeight(size_t rows) const;
  Routine SpeakLead(std::function<SoundHandle()> say);
  void ShowPicture(bool large);
  void CheerWords();

  Ref<SceneObject> WordParent;  // lies on the slots' parent
  Ref<SceneObject> Sign, Pole, Board;
  Ref<RawImage> TheImage;  // on the board
  LayOut layOut_;
  Flotsam flotsam_;
  RoutineHandle speakLead_;
  Vec3 boardOnSign_{0};
  int away_ = 0;
  int placed_ = 0;  // ever
};

}  // namespace nimbra
