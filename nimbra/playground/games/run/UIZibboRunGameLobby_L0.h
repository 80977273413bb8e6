#pragma once

#include "nimbra/playground/games/run/UIZibboRunGameLobby.h"

namespace nimbra {

// Its buttons show pictures, and the word stands above them until one is tapped.
class UIZibboRunGameLobby_L0 final : public UIZibboRunGameLobby {
 public:
  void SetContent(const std::vector<const Lecture::Word*>& words, const Lecture::Word& word,
                  bool isCard) override;

 private:
  void InitModel() override;
  void ShowOn(TrackCard& card, const Lecture::Word& word, bool isCard) override;
  Shown ShownAs(bool isCard) const override { return isCard ? Shown::Drawing : Shown::Photo; }
  void ButtonClick();

  Ref<Text> WordText;
  Ref<CanvasGroup> Banner;  // behind the word
};

}  // namespace nimbra
