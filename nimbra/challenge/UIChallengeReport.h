#pragma once

#include "nimbra/challenge/base/ReportWindow.h"
#include "nimbra/widgets/UUITableManager.h"

namespace engine {
class Button;
class GridLayout;
class Text;
}  // namespace engine

namespace nimbra {

// The end of a weekly challenge: the share of right answers, how many were right and wrong, and the
// stars and tickets that the host has credited.
class UIChallengeReport final : public ReportWindow {
 public:
  void ShowResult(const std::vector<bool>& answers, int tick, int star, bool next);

 private:
  void InitTemplate() override;
  void InitModel() override;
  void OnOpen() override;
  void ShowScord(int s);
  Routine ShowTable();

  std::vector<bool> result;
  Ref<SceneObject> scord;  // its children: the tens, the ones, and the "1" of 100
  Vec2 middleOfScore_{0};
  Ref<GridLayout> Panel;
  Ref<Text> lb_star_num, lb_ticket_num;
  Ref<Button> Exit, Next;
  UUITableManager<UUITableItem> PanelTableManager;
};

}  // namespace nimbra
