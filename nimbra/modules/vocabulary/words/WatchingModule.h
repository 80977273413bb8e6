#pragma once

#include "engine/motion/Tween.h"
#include "nimbra/course/Answers.h"
#include "nimbra/modules/vocabulary/words/WordPictureModule.h"

namespace nimbra {

class GameLead;
class TurnPageGuildArea;

// The base of the modules in which the child only looks and listens, and wins no stars. Each word
// ends with its animation; then the child sends the card away, or it leaves by itself. Until then a
// touch changes nothing, but the card and the friends beside it answer.
class WatchingModule : public WordPictureModule, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

  Ref<TurnPageGuildArea> GuildArea;
  Ref<SceneObject> StartTrans;  // the guide hand's way
  Ref<SceneObject> EndTrans;

 protected:
  void OnInit() override;
  void OnStartSentenceFinish() override;

  void ShowLivelyWord(int word);  // the picture moves from the first
  Routine AnimateAndTurnPage();
  void TurnPage() { _nextPage = false; }  // does nothing before the animation is over
  void Nod(int times);                    // the card that is seen

 private:
  void AnswerTouch();

  Ref<GameLead> _gameLead;
  Tween nod_;
  bool _nextPage = false;  // the card waits to be sent away
};

}  // namespace nimbra
