/*
 * Fills the window at the end of a challenge. `ShowResult` keeps the answers and sets the score,
 * the stars, the tickets and the button, while `OnOpen` starts the timed part: the frame's effect
 * and, after the board's animation, the rows of right and wrong answers. The two meet in `result`,
 * which `ShowTable` reads after its waits, so `ShowResult` must have run by then.
 */
#include "nimbra/challenge/UIChallengeReport.h"

#include "engine/io/Format.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/layout/GridLayout.h"
#include "nimbra/challenge/base/UIChallengeBG.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/props/ShowDigit.h"

namespace nimbra {
namespace {

// How far the score moves for each figure left out.
constexpr float kHalfFigure = 37;

}  // namespace

void UIChallengeReport::InitTemplate() {
  Bind(scord, "scord");
  // Taken once, so that each score is placed from the same point and the shifts don't add up.
  middleOfScore_ = scord->AnchoredPosition();
  Bind(Panel, "Panel");
  Bind(lb_star_num, "lb_star_num");
  Bind(lb_ticket_num, "lb_ticket_num");
  Bind(Exit, "Exit");
  Bind(Next, "Next");
  PanelTableManager.InitFromGrid(Panel);
}

void UIChallengeReport::InitModel() {
  for (Button* button : Refs<Button>{Exit, Next}) button->onClick.Add(this, [this] { GoHome(); });
}

void UIChallengeReport::OnOpen() {
  DelayReal(0.8, [] {
    // Looked up only when the delay is over, since the frame may not be there.
    if (UIChallengeBG* frame = UIManager::TryGetUI<UIChallengeBG>()) frame->PlayEffect();
  });
  StartRoutine(ShowTable());
}

void UIChallengeReport::ShowResult(const std::vector<bool>& answers, int tick, int star,
                                   bool next) {
  result = answers;
  Praise(result);
  // No answers give 0 instead of a division by zero. `100.0` keeps the fraction until it is
  // rounded: 7 of 9 is 77.8 and shows 78.
  ShowScord(result.empty() ? 0
                           : RoundToInt(100.0 * std::ranges::count(result, true) / result.size()));
  lb_ticket_num->SetText(Format("x{0}", tick));
  lb_star_num->SetText(Format("x{0}", star));
  Next->object->SetActive(next);
  Exit->object->SetActive(!next);
}

void UIChallengeReport::ShowScord(int s) {
  // 7 has no tens figure, 42 shows 4, and 100 shows 0 here, with its "1" in the third child.
  ShowDigit(*scord->Child(0), s >= 10 ? std::optional(s / 10 % 10) : std::nullopt);
  ShowDigit(*scord->Child(1), s % 10);
  scord->Child(2)->SetActive(s == 100);
  // The row stays in the middle, however many figures it has.
  const int leftOut = s == 100 ? 0 : s >= 10 ? 1 : 2;
  // 100 stays at the middle, 42 moves 37 to the left and 7 moves 74.
  scord->SetAnchoredPosition(middleOfScore_ - Vec2(leftOut * kHalfFigure, 0));
}

// Once the board has come in.
Routine UIChallengeReport::ShowTable() {
  co_await Find<Animator>()->Play("Show");
  co_await RealSeconds(0.1);

  PanelTableManager.SetCount(1);
  int rows = 0;
  for (const bool right : {true, false}) {
    const auto number = std::ranges::count(result, right);
    // A group without answers gets no row. `rows` counts only those in use, so if all are wrong,
    // "failed" stands in the first row.
    if (number == 0) continue;
    PanelTableManager.SetCount(++rows);
    const UUITableItem& row = *PanelTableManager[rows - 1];
    row.Root()->Find(right ? "ticked" : "failed")->SetActive(true);
    row.FindChild<Text>("Number")->SetText(Format("x{0}", number));
  }
}

}  // namespace nimbra
