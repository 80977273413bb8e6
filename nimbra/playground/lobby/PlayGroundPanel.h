#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "nimbra/course/Answers.h"
#include "nimbra/playground/lobby/Buildings.h"
#include "nimbra/schema/Messages.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace engine {
class Button;
class Image;
class SkeletonView;
}  // namespace engine

namespace nimbra {

// The playground's map: six buildings, the mascot's house, the tickets and today's book.
class PlayGroundPanel final : public UUIAutoGenWindow, public AsksChild {
 public:
  Callback<LobbyGameType> OnSelectedGame;
  Callback<> OnEixt;
  Callback<> OnTouchZibbo;
  Callback<bool> OnShowPanelCallBack;  // today's book
  std::string TargetName;              // the game that the first visit's guide has chosen

  void SetMessage(const Lecture::LobbyLecture& data);
  void ShowArrow(const Lecture::LobbyLecture& games, const std::vector<std::string>& newtype);
  void DealFirstLeadMask();
  void TakeTaps() { takesTaps_ = true; }  // once its callbacks are set
  void ShowExitInfo();
  void SetTickData(int num);
  void DealTitleImagePanel(bool showState);
  void BackPlayGround();  // a chooser has closed
  void GoZibboHome();     // the wardrobe

  void ListAnswers(Answers& answers) const override;

 private:
  struct Building {
    Ref<Button> button;
    Ref<SceneObject> arrow;
    Ref<SceneObject> rest;  // it sleeps: it has no game
  };

  void InitTemplate() override;
  void InitModel() override;
  void OnOpen() override;
  void OnClose() override;

  void Wire(std::string_view name, std::function<void()> action);
  void TapBuilding(int index);
  void SelectGame(bool selected);
  void ContentPanelShow(bool isShow);
  void ShowTicketMessage(bool show);
  Routine BobArrows(Refs<SceneObject> arrows);
  Routine RunTrains();
  void EndGuide();

  std::array<Building, 6> buildings_;  // by `LobbyGameType`
  Ref<SceneObject> ticketMesGo, titleMesGo;
  Ref<Image> MaskPanel;
  Ref<SkeletonView> HandSpine;

  std::vector<std::string> allGame;
  Ref<Button> leaderTarget;  // while the guide runs, nothing else can be tapped
  RoutineHandle leaderCor;
  bool takesTaps_ = false;
  bool suggestsExit_ = false;
  bool HasSelectGame = false;
  bool hasClickExit = false;
};

}  // namespace nimbra
