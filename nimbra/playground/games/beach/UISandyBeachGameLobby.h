#pragma once

#include <string>
#include <vector>

#include "nimbra/playground/games/beach/FillLayOut.h"
#include "nimbra/playground/games/beach/SandBeach_Rubbish.h"
#include "nimbra/props/beach/Beach.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace nimbra {

// The beach with its rubbish.
class UISandyBeachGameLobby final : public UUIAutoGenWindow {
 public:
  // `pointDown` hears of each word that is pressed, `clickRecord` of each drop.
  void SetContent(const std::string& url, const std::vector<std::string>& words,
                  Callback<const std::string&> pointDown, Callback<bool> clickRecord);
  Routine SweepAndWait();  // the big wave takes the words; over when they are back

 private:
  void InitTemplate() override;
  void InitModel() override;
  bool ColorWordUpResult(BeachWord& word);
  BeachSlot* SlotFor(const BeachWord& word) const;

  Ref<Beach> Shore;
  Ref<FillLayOut> layOut;
  Ref<SandBeach_Rubbish> theRubbish;
  bool _firstSpeak = true;
};

}  // namespace nimbra
