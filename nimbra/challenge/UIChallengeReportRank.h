#pragma once

#include "engine/io/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/challenge/base/ReportWindow.h"

namespace nimbra {

// The end of a ranking: the score, the right answers and the stars that the host has credited.
class UIChallengeReportRank final : public ReportWindow {
 public:
  void ShowResult(const std::vector<bool>& result, int earnedStar, int scord) {
    Praise(result);
    lb_total_succes->SetText(Format("x {0}", std::ranges::count(result, true)));
    lb_star_num->SetText(Format("+ {0}", earnedStar));
    lb_score->SetText(Format("Score:{0}", scord));
  }

 private:
  void InitTemplate() override {
    Bind(lb_score, "lb_score");
    Bind(lb_total_succes, "lb_total_succes");
    Bind(lb_star_num, "lb_star_num");
    Bind(Exit, "Exit");
  }
  void InitModel() override {
    Exit->onClick.Add(this, [this] { GoHome(); });
  }

  Ref<Text> lb_score, lb_total_succes, lb_star_num;
  Ref<Button> Exit;
};

}  // namespace nimbra
