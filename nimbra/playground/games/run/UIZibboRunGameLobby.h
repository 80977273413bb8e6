#pragma once

#include <vector>

#include "nimbra/course/Answers.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/props/track/LaneButtons.h"
#include "nimbra/schema/Messages.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace nimbra {

class HurdleRun;

// The track, a word on each of two buttons, and a bar that shows how far the mascot has come.
class UIZibboRunGameLobby : public UUIAutoGenWindow, public AsksChild {
 public:
  Ref<HurdleRun> Run;
  Ref<LaneButtons> Buttons;

  // The other button gets the first of `words` that nobody could take for this one; without one
  // there is no such button.
  virtual void SetContent(const std::vector<const Lecture::Word*>& words, const Lecture::Word& word,
                          bool isCard);
  Routine ObstacleMove();  // he takes the lane that was tapped, and the hurdle the wrong one
  void SetProgress(int current, int total);

  void ListAnswers(Answers& answers) const override { Buttons->ListAnswers(answers); }

 protected:
  void InitTemplate() override;
  void InitModel() override;
  virtual void ShowOn(TrackCard& card, const Lecture::Word& word, bool isCard);
  virtual Shown ShownAs(bool) const { return Shown::Text; }

 private:
  Ref<SceneObject> StartPoint, EndPoint, ZibboPoint;
};

}  // namespace nimbra
