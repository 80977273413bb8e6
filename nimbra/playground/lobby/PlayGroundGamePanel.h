/*
 * Declares a chooser that hands the picked game to its owner through callbacks. The owner sets
 * these, calls `SetMessage`, and answers `PlayAction` either with `StarLoad` or, if no game
 * starts, with `StayOpen`.
 */
#pragma once

#include <string>
#include <vector>

#include "nimbra/course/Answers.h"
#include "nimbra/schema/Messages.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace engine {
class CanvasGroup;
}

namespace nimbra {

class CarouselBase;
class LobbyMascot;

struct SelectIconData {
  // Not owned: the lecture data has to outlive the panel, since `Play` dereferences this.
  const Lecture::GameConfig* GameConfig;
  std::string Sound;
  std::string Icon;  // its title
};

// The games of one building, to choose from.
class PlayGroundGamePanel final : public UUIAutoGenWindow, public AsksChild {
 public:
  Callback<const Lecture::GameConfig&> PlayAction;
  Callback<> OnClickClose;

  // Only the entry of `leaderGame` can be tapped, if there is one.
  void SetMessage(std::vector<SelectIconData> datas, const std::string& ticketNum,
                  LobbyMascot& mascot, const std::vector<std::string>& newType,
                  const std::string& leaderGame);
  void StopSpeak() { ZibboSpeak.Stop(); }
  void StayOpen() { enterGame = false; }  // nothing came of `PlayAction`
  RoutineHandle StarLoad() { return StartRoutine(ShowLoading()); }

  void ListAnswers(Answers& answers) const override;

 private:
  void InitTemplate() override;
  void InitModel() override;

  // False during a drag, and from `Play` until `StayOpen`.
  bool TakesTaps() const { return clickButonEnter && !enterGame; }
  void Back();
  void ItemClick(int index);
  void Play();
  void Introduce(int index);
  Routine PlayZibbo(std::string sound);
  void SingleOut(SceneObject& item);
  Routine HandDeal(Ref<SceneObject> item);
  void StopHand();
  Routine ShowLoading();

  Ref<CarouselBase> carousel;
  Ref<CanvasGroup> buttonGroup;
  Ref<SceneObject> GameTexture;

  std::vector<SelectIconData> theData;
  // In the order of `theData`, one entry for each game.
  Refs<SceneObject> contentRectList;
  int Index = 0;
  Ref<LobbyMascot> mascot_;
  // Null if no entry's type equals `leaderGame`; then every entry can be tapped.
  Ref<SceneObject> leaderButton;
  // Kept so that the endless speech and the hand's routine can be stopped from outside them.
  RoutineHandle ZibboSpeak, FirstEnterCor;
  bool clickButonEnter = true;
  bool enterGame = false;
};

}  // namespace nimbra
