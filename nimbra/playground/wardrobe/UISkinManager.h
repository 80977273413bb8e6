#pragma once

#include <array>
#include <optional>
#include <vector>

#include "nimbra/course/Answers.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/playground/wardrobe/SkinRow.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"
#include "nimbra/widgets/UUITableManager.h"

namespace nimbra {

class SkinPreview;

// The wardrobe's window: a persona's skins in a carousel, to look at, to buy and to wear.
class UISkinManager final : public UUIAutoGenWindow, public AsksChild {
 public:
  // In place of a skin's number.
  static constexpr int kWorn = -1;
  static constexpr int kChosen = -2;  // the one that is selected when the list comes

  void FirstEnterSkin(bool first, Callback<> callBack);  // which hears of the guide's end
  void ShowTeach(AITeacher ai, int skin_idx = kWorn);
  void Exit();

  void ListAnswers(Answers& answers) const override;

 private:
  void InitTemplate() override;
  void InitModel() override;
  void OnOpen() override { ShowTeach(AITeacher::Zibbo); }
  void Wire(std::string_view name, std::function<void()> action);

  Routine DoShowTeach(AITeacher aITeacher, int skin_idx);
  void AskForBalance();
  void SetBalance(int stars);
  void ShowHint();
  void LightPersona(std::optional<AITeacher> persona);  // none: all
  Routine FillRows(std::vector<AISKin> skins, int skin_idx);
  void OnItemClick(SkinRowModel& row);
  void ShowSelected();

  void Wear();
  void ShowBuy(const AISKin& skin);
  void HideBuy();
  Routine Buy();
  void Refresh(AITeacher persona, int skin_idx);
  void ShowIntro(bool show);

  Routine Guide(Callback<> callBack);
  Routine GuideStep(std::string name);
  Routine TryOn();
  void Preview(const AISKin& skin);

  RefArray<Button, 3> buttons;  // by `AITeacher`
  Ref<Text> lb_level, lb_buy_prices;
  Ref<SceneObject> Bt_wear, BuyRoot, TicketIntroducePanel, StarHint, RoomShade;
  bool guiding_ = false;
  Ref<UICenterLayout> Content;
  Ref<SkinPreview> preview_;
  UUITableManager<AutoGenTableItem<SkinRowTemplate, SkinRowModel>> ContentTableManager;

  AITeacher current = AITeacher::Zibbo;  // whose skins the rows are
  AITeacher wanted_ = AITeacher::Zibbo;  // differs while the service is being asked
  RoutineHandle switching_, filling_, buying_, leaving_, hinting_;
  bool knowsStars_ = false;  // how they are earned
  Ref<SkinRowModel> selecteditem;
  int UserTicket = 0;        // stars
  int balanceAsked_ = 0;     // how often,
  int balanceKnown_ = 0;     // and the latest of these questions that is answered
  int balanceHeard_ = 0;     // … or was in vain
  bool wantsToBuy_ = false;  // as soon as it is known what the child has
  double nextTime = -1;
};

}  // namespace nimbra
